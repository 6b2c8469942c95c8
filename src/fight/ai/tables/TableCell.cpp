#include "fight/ai/tables/TableCell.h"

#include "engine/base/Text.h"
#include "engine/resources/Resources.h"
#include "fight/ai/tables/ModelContainer.h"

namespace {

template <class... F>
struct Cases : F... {
    using F::operator()...;
};

glm::vec3 ToVector(std::string_view text) {
    auto parts = engine::SplitAny(text, " ,;");
    std::erase(parts, "");
    return parts.size() < 3 ? glm::vec3(0)
                            : glm::vec3(ParseFloat(parts[0]), ParseFloat(parts[1]), ParseFloat(parts[2]));
}

std::string CellText(const TableValue& value) {
    return std::visit(Cases{[](std::monostate) { return std::string(); }, [](const std::string& text) { return text; },
                            [](bool truth) { return std::string(truth ? "True" : "False"); },
                            [](const Color& color) { return "#" + color.Hex(); },
                            [](glm::vec3 v) { return NumberText(v.x) + " " + NumberText(v.y) + " " + NumberText(v.z); },
                            [](const Ptr<const ModelContainer>& link) { return link ? link->name : std::string(); },
                            [](auto number) { return NumberText(number); }},
                      value);
}

template <class T>
void Erase(std::vector<T>& list, std::size_t index) {
    if (index < list.size()) list.erase(list.begin() + std::ptrdiff_t(index));
}

}  // namespace

void Row::RemoveColumn(std::size_t column) {
    Erase(cells, column);
    Erase(objectCells, column);
    Erase(referenceIndex, column);
}
void Row::Resize(std::size_t columns) {
    cells.resize(std::min(cells.size(), columns));
    objectCells.resize(std::min(objectCells.size(), columns));
    referenceIndex.resize(std::min(referenceIndex.size(), columns));
}

TableValue ReadCell(std::string_view kind, const Row& row, std::size_t column) {
    if (kind == "Object") {
        if (column >= row.objectCells.size() || row.objectCells[column].empty()) return {};
        return Resources::Load<ModelContainer>(row.objectCells[column]);
    }
    if (column >= row.cells.size()) return {};
    const std::string& text = row.cells[column];
    if (kind == "Color") {
        Color color = Color::White;
        return Color::Parse(text, color) ? color : Color::White;
    }
    if (kind == "Vector3") return ToVector(text);
    if (kind == "Boolean") return ParseBool(text);
    if (kind == "Int32") return ParseInt(text);
    if (kind == "Int64") return ParseLong(text);
    if (kind == "Single") return ParseFloat(text);
    return text;
}

void WriteCell(std::string_view kind, Row& row, std::size_t column, const TableValue& value) {
    auto& list = kind == "Object" ? row.objectCells : row.cells;
    if (column < list.size()) list[column] = CellText(value);
}
