#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// A table that the service has sent. Cells are sorted like `columns`.
struct TextTable {
    struct Row {
        std::vector<std::string> cells;
        FIELDS(cells)
    };
    std::string type, title;
    std::vector<std::string> columns, rows;
    std::vector<Row> cells;
    FIELDS(type, title, columns, rows, cells)

    // The downloaded table. It has no rows if the service has sent none, or if it has another format.
    static TextTable Sent(const std::string& path);
    OrderedMap<std::string, std::vector<float>> Numbers() const;
};
