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
    static std::string ReadCSVfile(const std::string& path);       // with plain line ends
    static std::vector<Row> ReadMarkedCSV(std::string_view text);  // "[ln]" ends a row, "[*]" a field

    struct KeyValue {
        std::string key, value, comment, termType;
    };
    // "key = value // comment", the key maybe behind its type: "[Type]key".
    static bool ReadKeyValueLine(std::string line, KeyValue& entry);
    static OrderedMap<std::string, std::string> ReadKeyValueText(std::string_view text);
    static std::string EncodeString(std::string_view text);  // line ends as "<\n>"
    static std::string DecodeString(std::string_view text);
    static void ValidateFullTerm(std::string& term);  // at most one "/"
};
