#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"

// Separated text. A field in double quotes may hold separators, line ends and, written twice, quotes.
class CSVFileReader {
public:
    using Row = std::vector<std::string>;

    // Its text, with line ends of one kind and without the mark that some editors put first.
    static Result<std::string> ReadCSVfile(const std::string& path);
    static std::vector<Row> ReadCSV(std::string_view text, char separator);
    static Row ParseCSVline(std::string_view text, std::size_t& position, char separator);
};
