#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/OrderedMap.h"

// Separated text. A field in double quotes may hold separators, line ends and, written twice, quotes.
class CSVFileReader {
public:
    using Row = std::vector<std::string>;

    static std::vector<Row> ReadCSV(std::string_view text, char separator);
    static Row ParseCSVline(std::string_view text, std::size_t& position, char separator);
};
