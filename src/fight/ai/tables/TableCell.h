#pragma once
#include <cstdint>
#include <glm/vec3.hpp>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/base/Color.h"
#include "engine/base/Fields.h"
#include "engine/base/Ptr.h"

class ModelContainer;

// A row of a named table. Every value is a text; a link to another table is that table's path in objectCells and a row
// number in referenceIndex.
struct Row {
    std::vector<std::string> cells, objectCells;
    std::vector<int> referenceIndex;
    FIELDS(cells, objectCells, referenceIndex)

    Row() = default;
    explicit Row(std::vector<std::string> values) : cells(std::move(values)) {}
    explicit Row(std::size_t columns) : cells(columns, "0"), objectCells(columns), referenceIndex(columns) {}
    void RemoveColumn(std::size_t column);
    void Resize(std::size_t columns);  // cuts what is beyond
};

// What a typed lookup gives; empty outside the table.
using TableValue = std::variant<std::monostate, std::string, bool, int, std::int64_t, float, Color, glm::vec3,
                                Ptr<const ModelContainer>>;

// `kind` is a type's name: "Object", "Color", "Vector3", "Boolean", "Int32", "Int64", "Single"; any other is text.
TableValue ReadCell(std::string_view kind, const Row& row, std::size_t column);
void WriteCell(std::string_view kind, Row& row, std::size_t column, const TableValue& value);
