#include "config/TextTable.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariableAPI.h"
#include "config/iCDNZuvioJSON.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

TextTable TextTable::Sent(const std::string& path) {
    TextTable table;
    if (!GameVariableAPI::GetFilePath(path).empty()) iCDNZuvioJSON::ReadInto(path, table);
    return table;
}

OrderedMap<std::string, std::vector<float>> TextTable::Numbers() const {
    OrderedMap<std::string, std::vector<float>> numbers;
    for (std::size_t i = 0; i < std::min(rows.size(), cells.size()); ++i) {
        if (numbers.contains(rows[i])) {
            Log::Warn("Content", "{}: a second row {}", title, rows[i]);
            continue;
        }
        for (const std::string& cell : cells[i].cells) {
            const float number = engine::ParseFloat(cell, NAN);
            if (std::isnan(number)) Log::Warn("Content", "{}: \"{}\" is no number", title, cell);
            numbers[rows[i]].push_back(std::isnan(number) ? 0 : number);
        }
    }
    return numbers;
}
