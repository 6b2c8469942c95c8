#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// A table as the service sends it: every cell is a text, and stands in the order of the names.
struct TextTable {
    struct Row {
        std::vector<std::string> cells;
        FIELDS(cells)
    };
    std::string type, title;
    std::vector<std::string> columns, rows;
    std::vector<Row> cells;
    FIELDS(type, title, columns, rows, cells)

    // The copy that the service has sent; without any rows when it has sent none, or one of another form.
    static TextTable Sent(const std::string& path);
    OrderedMap<std::string, std::vector<float>> Numbers() const;  // of each row, by column
};
