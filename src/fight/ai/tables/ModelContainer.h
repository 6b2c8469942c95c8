#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"
#include "fight/ai/tables/TableCell.h"

ENUM(AdditionType, MANUAL, ATTRIBUTE, COLUMN)

// One field of the records that a table holds.
struct Column {
    std::string title, typeString;  // a kind of TableCell.h, or "Enum:" and an enumeration's name
    bool primary = false;
    AdditionType additionType = AdditionType::MANUAL;
    FIELDS(title, typeString, primary, additionType)
};

class ModelWrapper;

// A table of records: columns name their fields, each row holds one. A shared one shows a choice of another's rows.
class ModelContainer {
public:
    bool isShared() const { return !sharedContainer.empty(); }
    std::size_t Count() const { return isShared() ? sharedRows.size() : rows.size(); }
    bool Any() const { return Count() > 0 && !Source().columns.empty(); }
    std::vector<std::string> columnsName() const;
    const std::vector<Row>& fRows() const { return Source().rows; }

    TableValue GetObject(std::size_t row, std::size_t column) const;  // of its own rows; empty outside
    void SetObject(const TableValue& value, std::size_t row, std::size_t column);
    TableValue At(std::size_t row, std::string_view column) const;  // whatever the case of the name's letters
    void Set(std::size_t row, std::string_view column, const TableValue& value);
    int GetReferenceIndex(std::size_t row, std::string_view column) const;
    // The record of one row as a JSON object, for ReadJson into the table's class.
    std::string RecordText(std::size_t row) const;
    void Load(const ModelWrapper& sheet);  // the cells that both have; the table keeps its shape

    std::string name;  // its path
    std::string sharedContainer;
    std::vector<Column> columns;
    std::vector<Row> rows;
    std::vector<int> sharedRows;
    std::string className, path;
    bool renderCommon = false;
    FIELDS(name, sharedContainer, columns, rows, sharedRows, className, path, renderCommon)

private:
    const ModelContainer& Source() const;  // whose columns and rows these are
    std::size_t SourceRow(std::size_t row) const;
};

// A table as people edit it: enumerations and links by name.
//   "kind:Enum.eMoveType"  cells hold the names of its values
//   "move:Ref"             cells hold "<key>:<table>.<key column>"
class ModelWrapper {
public:
    ModelWrapper() = default;
    ModelWrapper(std::vector<Column> c, std::vector<Row> r) : columns(std::move(c)), rows(std::move(r)) {}

    void TrimContent();
    void ExtendZuvioObjectReference();
    static std::vector<std::string> GetListColumns(const ModelContainer& container);
    static void RefineColumnsType(ModelContainer& container);
    std::vector<std::string> Refine(ModelContainer& container) const;  // the link columns still to resolve
    void ReplaceWithEnumNames();
    void ReplaceWithLinkNames();

    std::vector<Column> columns;
    std::vector<Row> rows;
    std::string path;
    FIELDS(columns, rows, path)
};

// Enumerations that tables name; one that is not registered keeps its cells as they are.
void RegisterTableEnum(std::string name, const engine::EnumTable& table);
