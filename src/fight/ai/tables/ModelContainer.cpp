#include "fight/ai/tables/ModelContainer.h"

#include <algorithm>
#include <map>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(ModelContainer)

namespace {

constexpr std::size_t NoColumn = std::size_t(-1);

std::map<std::string, const engine::EnumTable*, std::less<>>& Enums() {
    static std::map<std::string, const engine::EnumTable*, std::less<>> enums;
    return enums;
}
std::string Before(const std::string& title) { return title.substr(0, title.find(':')); }
std::string After(const std::string& title) {  // the first ":"
    auto at = title.find(':');
    return at == title.npos ? std::string() : title.substr(at + 1);
}
bool IsEnum(std::string_view type) { return type.starts_with("Enum"); }
std::string EnumName(const std::string& type) { return type.substr(type.find_first_of(".:") + 1); }

// An enumeration's cell holds the place of the value's name among all names, counted from 0.
std::string PlaceOfName(const std::string& enumName, const std::string& value) {
    auto found = Enums().find(enumName);
    if (found == Enums().end()) return value;
    auto& members = found->second->Members();
    auto at = std::ranges::find(members, value, &engine::EnumTable::Member::name);
    return at == members.end() ? "-1" : std::to_string(at - members.begin());
}

std::size_t Find(const std::vector<Column>& columns, std::string_view title) {
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (engine::EqualsIgnoreCase(columns[i].title, title)) return i;
    return NoColumn;
}

Json ToJson(const TableValue& value) {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* truth = std::get_if<bool>(&value)) return *truth;
    if (auto* whole = std::get_if<int>(&value)) return *whole;
    if (auto* large = std::get_if<std::int64_t>(&value)) return *large;
    if (auto* number = std::get_if<float>(&value)) return *number;
    if (auto* color = std::get_if<Color>(&value)) return "#" + color->Hex();
    return {};
}

// The column that names a table's rows: the marked one, else the first text, else the first.
std::size_t KeyColumn(const ModelContainer& table) {
    auto marked = std::ranges::find_if(table.columns, &Column::primary);
    auto text = std::ranges::find(table.columns, "String", &Column::typeString);
    auto key = marked != table.columns.end() ? marked : text != table.columns.end() ? text : table.columns.begin();
    return std::size_t(key - table.columns.begin());
}

}  // namespace

void RegisterTableEnum(std::string name, const engine::EnumTable& table) { Enums()[std::move(name)] = &table; }

const ModelContainer& ModelContainer::Source() const {
    if (!isShared()) return *this;
    static const ModelContainer empty;
    auto source = Resources::Load<ModelContainer>(sharedContainer);
    return source ? *source : empty;
}
std::size_t ModelContainer::SourceRow(std::size_t row) const {
    if (!isShared()) return row;
    return row < sharedRows.size() ? std::size_t(sharedRows[row]) : NoColumn;
}

std::vector<std::string> ModelContainer::columnsName() const {
    std::vector<std::string> names;
    for (const Column& column : Source().columns) names.push_back(column.title);
    return names;
}

TableValue ModelContainer::GetObject(std::size_t row, std::size_t column) const {
    return column < columns.size() && row < rows.size() ? ReadCell(columns[column].typeString, rows[row], column)
                                                        : TableValue();
}
void ModelContainer::SetObject(const TableValue& value, std::size_t row, std::size_t column) {
    if (column < columns.size() && row < rows.size()) WriteCell(columns[column].typeString, rows[row], column, value);
}
TableValue ModelContainer::At(std::size_t row, std::string_view column) const {
    const ModelContainer& source = Source();
    return source.GetObject(SourceRow(row), Find(source.columns, column));
}
void ModelContainer::Set(std::size_t row, std::string_view column, const TableValue& value) {
    if (!isShared()) SetObject(value, row, Find(columns, column));
}
int ModelContainer::GetReferenceIndex(std::size_t row, std::string_view column) const {
    const ModelContainer& source = Source();
    std::size_t at = SourceRow(row), place = Find(source.columns, column);
    if (at >= source.rows.size() || place >= source.rows[at].referenceIndex.size()) return 0;
    return source.rows[at].referenceIndex[place];
}

std::string ModelContainer::RecordText(std::size_t row) const {
    Json record = Json::Object();
    for (const std::string& field : columnsName())
        if (Json value = ToJson(At(row, field))) record.Set(field, std::move(value));
    return record.Print();
}

void ModelContainer::Load(const ModelWrapper& sheet) {
    for (std::size_t row = 0; row < std::min(rows.size(), sheet.rows.size()); ++row) {
        auto& from = sheet.rows[row].cells;
        std::copy_n(from.begin(), std::min(from.size(), rows[row].cells.size()), rows[row].cells.begin());
    }
}

// --- The form for people

void ModelWrapper::TrimContent() {
    for (Row& row : rows) row.Resize(columns.size());
}
void ModelWrapper::ExtendZuvioObjectReference() {
    for (Row& row : rows) {
        row.objectCells.assign(row.cells.size(), {});
        row.referenceIndex.assign(row.cells.size(), 0);
    }
}

std::vector<std::string> ModelWrapper::GetListColumns(const ModelContainer& container) {
    auto titles = container.columnsName();
    std::erase_if(titles, [](const std::string& title) { return title.find(':') == title.npos; });
    return titles;
}

void ModelWrapper::RefineColumnsType(ModelContainer& container) {
    for (std::size_t i = 0; i < container.columns.size(); ++i) {
        Column& column = container.columns[i];
        std::string kind = After(column.title);
        if (kind.empty()) continue;
        column.title = Before(column.title);
        column.typeString = IsEnum(kind) ? "Enum:" + EnumName(kind) : "Object";
        for (Row& row : container.rows)
            if (IsEnum(kind) && i < row.cells.size()) row.cells[i] = PlaceOfName(EnumName(kind), row.cells[i]);
    }
}

std::vector<std::string> ModelWrapper::Refine(ModelContainer& container) const {
    std::vector<std::string> links;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        std::string kind = After(columns[i].title);
        if (!kind.empty() && !IsEnum(kind)) links.push_back(columns[i].title);
        std::size_t target = Find(container.columns, Before(columns[i].title));
        if (target == NoColumn) {
            target = container.columns.size();
            Column& added = container.columns.emplace_back(columns[i]);
            added.title = Before(columns[i].title);
            if (!kind.empty()) added.typeString = IsEnum(kind) ? "Enum:" + EnumName(kind) : "Object";
            added.additionType = AdditionType::ATTRIBUTE;
            for (Row& row : container.rows) {
                row.cells.push_back("0");
                row.objectCells.emplace_back();
                row.referenceIndex.push_back(0);
            }
        }
        const std::string& type = container.columns[target].typeString;
        for (std::size_t row = 0; row < rows.size(); ++row) {
            if (row == container.rows.size()) container.rows.emplace_back(container.columns.size());
            if (i >= rows[row].cells.size() || target >= container.rows[row].cells.size()) continue;
            const std::string& value = rows[row].cells[i];
            container.rows[row].cells[target] = IsEnum(type) ? PlaceOfName(EnumName(type), value) : value;
        }
    }
    return links;
}

void ModelWrapper::ReplaceWithEnumNames() {
    for (std::size_t i = 0; i < columns.size(); ++i) {
        if (!IsEnum(columns[i].typeString)) continue;
        std::string enumName = EnumName(columns[i].typeString);
        columns[i].title += ":Enum." + enumName;
        auto found = Enums().find(enumName);
        if (found == Enums().end()) continue;
        for (Row& row : rows)
            if (i < row.cells.size())
                if (auto* member = found->second->Find(ParseInt(row.cells[i]))) row.cells[i] = member->name;
    }
}

void ModelWrapper::ReplaceWithLinkNames() {
    for (std::size_t i = 0; i < columns.size(); ++i) {
        if (columns[i].typeString != "Object") continue;
        for (Row& row : rows) {
            TableValue cell = ReadCell("Object", row, i);
            auto* link = std::get_if<Ptr<const ModelContainer>>(&cell);
            if (!link || !*link || i >= row.cells.size() || i >= row.referenceIndex.size()) continue;
            std::size_t key = KeyColumn(**link), linkedRow = std::size_t(row.referenceIndex[i]);
            if (linkedRow >= (*link)->rows.size()) continue;
            row.cells[i] = fmt::format("{}:{}.{}", (*link)->rows[linkedRow].cells.at(key), (*link)->name,
                                       (*link)->columns[key].title);
        }
        columns[i].title += ":Ref";
    }
}
