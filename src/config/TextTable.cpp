#include "config/TextTable.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "config/iCDNZuvioJSON.h"
#include "engine/base/Text.h"

TextTable TextTable::Sent(const std::string& path) {
    TextTable table;
    if (!GameVariableAPI::GetFilePath(path).empty()) iCDNZuvioJSON::ReadInto(path, table);
    return table;
}

OrderedMap<std::string, std::vector<float>> TextTable::Numbers() const {
    OrderedMap<std::string, std::vector<float>> numbers;
    for (std::size_t i = 0; i < std::min(rows.size(), cells.size()); ++i)
        for (const std::string& cell : cells[i].cells) numbers[rows[i]].push_back(engine::ParseFloat(cell));
    return numbers;
}
