#include "fight/ai/tables/MatrixContainer.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/resources/RecordAsset.h"
#include "plugins/manager/PluginsManager.h"

RECORD_ASSET(Matrix)

namespace {

constexpr std::size_t None = std::size_t(-1);

std::size_t Find(const std::vector<std::string>& names, std::string_view name) {
    auto at = std::ranges::find(names, name);
    return at == names.end() ? None : std::size_t(at - names.begin());
}
std::size_t Place(const std::vector<std::string>& names, std::string_view name) {
    std::size_t place = Find(names, name);
    if (place == None) throw std::out_of_range("the table has no \"" + std::string(name) + "\"");
    return place;
}
std::string TextAt(const Matrix& table, std::size_t row, std::size_t column) {
    if (row >= table.cells.size() || column >= table.cells[row].cells.size()) return "0";
    return table.cells[row].cells[column];
}

}  // namespace

TableValue Matrix::GetObject(std::size_t row, std::size_t column) const {
    if (column >= columns.size() || row >= cells.size()) return {};
    bool isNumber = type == "Int32" || type == "Int64" || type == "Single";
    return ReadCell(isNumber ? "String" : type, cells[row], column);  // weights are read as texts
}
void Matrix::SetObject(const TableValue& value, std::size_t row, std::size_t column) {
    if (column < columns.size() && row < cells.size()) WriteCell(type, cells[row], column, value);
}
TableValue Matrix::At(std::string_view row, std::string_view column) const {
    return GetObject(Place(rows, row), Place(columns, column));
}
void Matrix::Set(std::string_view row, std::string_view column, const TableValue& value) {
    SetObject(value, Place(rows, row), Place(columns, column));
}

void Matrix::AddRow(const std::string& name, const Matrix& source) {
    std::size_t from = Find(source.rows, name);
    if (from == None) return;
    std::vector<std::string> values;
    for (const std::string& column : columns) values.push_back(TextAt(source, from, Find(source.columns, column)));
    AddRow(name, values);
}
void Matrix::AddRows(const Matrix& source, const Accepts& accepts) {
    for (const std::string& name : source.rows)
        if (!accepts || accepts(name)) AddRow(name, source);
}
void Matrix::AddRow(const std::string& name, const std::vector<std::string>& values) {
    Row row(columns.size());
    std::copy_n(values.begin(), std::min(values.size(), columns.size()), row.cells.begin());
    rows.push_back(name);
    cells.push_back(std::move(row));
}
std::vector<std::string> Matrix::GetRow(std::string_view name) const {
    std::size_t row = Find(rows, name);
    return row < cells.size() ? cells[row].cells : std::vector<std::string>();
}
void Matrix::DeleteRow(std::string_view name) {
    std::size_t row = Find(rows, name);
    if (row == 0 || row == None) return;
    rows.erase(rows.begin() + std::ptrdiff_t(row));
    if (row < cells.size()) cells.erase(cells.begin() + std::ptrdiff_t(row));
}

void Matrix::AddColumn(const std::string& name, const Matrix& source) {
    std::size_t from = Find(source.columns, name);
    if (from == None) return;
    std::vector<std::string> values;
    for (const std::string& row : rows) values.push_back(TextAt(source, Find(source.rows, row), from));
    AddColumn(name, values);
}
void Matrix::AddColumn(const std::string& name, const std::vector<std::string>& values) {
    for (std::size_t row = 0; row < std::min(cells.size(), values.size()); ++row) {
        cells[row].cells.push_back(values[row]);
        cells[row].objectCells.emplace_back();
        cells[row].referenceIndex.push_back(0);
    }
    columns.push_back(name);
}
std::vector<std::string> Matrix::GetColumn(std::string_view name) const {
    std::vector<std::string> values;
    std::size_t column = Find(columns, name);
    for (std::size_t row = 0; column != None && row < cells.size(); ++row) values.push_back(TextAt(*this, row, column));
    return values;
}
void Matrix::DeleteColumn(std::string_view name) {
    std::size_t column = Find(columns, name);
    if (column == 0 || column == None) return;
    for (Row& row : cells) row.RemoveColumn(column);
    columns.erase(columns.begin() + std::ptrdiff_t(column));
}

void Matrix::Clear() { rows.clear(), columns.clear(), cells.clear(); }

// --- Shipped tables

Ptr<MatrixContainer> MatrixContainer::Open(std::string_view path) {
    auto shipped = Resources::Load<Matrix>(path);
    if (!shipped) return {};
    auto table = Make<MatrixContainer>();
    static_cast<Matrix&>(*table) = *shipped;
    table->name = path.substr(path.rfind('/') + 1);
    return table;
}

// A field that the file leaves out keeps its value; a broken file changes nothing.
void MatrixContainer::Load(const std::string& file) {
    std::string text = PluginsManager::GetFileData(file);
    if (text.empty()) return;
    Matrix read = *this;
    if (auto result = ReadJson(text, read); result) static_cast<Matrix&>(*this) = std::move(read);
    else Log::Error("Tables", "{}: {}", file, result.Error());
}

std::string MatrixContainer::Print() const {
    Matrix plain = *this;
    for (Row& row : plain.cells) row.objectCells.clear(), row.referenceIndex.clear();
    return PrintJson(plain);
}
