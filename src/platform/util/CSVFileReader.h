#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"

// A field in double quotes may contain separators, line breaks and doubled quotes.
class CSVFileReader {
public:
    using Row = std::vector<std::string>;

    // Returns the file's text, with uniform line breaks and without a byte order mark.
    static Result<std::string> ReadCSVfile(const std::string& path);
    static std::vector<Row> ReadCSV(std::string_view text, char separator);
    static Row ParseCSVline(std::string_view text, std::size_t& position, char separator);
};
