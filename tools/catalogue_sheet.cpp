// Converts a catalogue of the content into a table for a spreadsheet, and back, for changing many rows at once.
//   catalogue_sheet CATALOGUE.json TABLE.csv    writes the table: a column for each field, a line for each record
//   catalogue_sheet TABLE.csv CATALOGUE.json    replaces the records by those of the table; other values stay
// A record lacks the fields whose cells are empty. Columns with texts stay texts; other cells are read as JSON.
#include <fmt/format.h>

#include <algorithm>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "platform/util/CSVFileReader.h"

namespace {

bool IsTable(const Json& value) {
    return value.Size() > 0 && value.IsList() && std::ranges::all_of(value.Items(), &Json::IsObject);
}

// Finds the list of records: the file itself, or its longest list of objects. Null if there is none.
Json* RecordsOf(Json& file) {
    if (IsTable(file) || !file.IsObject()) return IsTable(file) ? &file : nullptr;
    Json* records = nullptr;
    for (auto& [name, value] : file.ChangeMembers())
        if (IsTable(value) && (!records || value.Size() > records->Size())) records = &value;
    return records;
}

struct Column {
    std::string name;
    bool isText = true;
};
std::vector<Column> ColumnsOf(const Json& records) {
    std::vector<Column> columns;
    for (const Json& record : records.Items())
        for (const auto& [name, value] : record.Members()) {
            auto column = std::ranges::find(columns, name, &Column::name);
            if (column == columns.end()) column = columns.insert(column, {name});
            column->isText = column->isText && value.IsText();
        }
    return columns;
}

std::string Cell(const std::string& text) {
    if (text.find_first_of(",\"\n") == text.npos) return text;
    return '"' + engine::Replace(text, "\"", "\"\"") + '"';
}

std::string TableOf(const Json& records) {
    std::vector<Column> columns = ColumnsOf(records);
    std::vector<std::string> cells;
    for (const Column& column : columns) cells.push_back(Cell(column.name));
    std::string table = Join(cells, ",") + "\n";
    for (const Json& record : records.Items()) {
        cells.clear();
        for (const Column& column : columns) {
            const Json& value = record[column.name];
            cells.push_back(!record.Has(column.name) ? "" : Cell(column.isText ? value.Text() : value.Print()));
        }
        table += Join(cells, ",") + "\n";
    }
    return table;
}

Json RecordsFrom(const std::string& table, const std::vector<Column>& known) {
    auto rows = CSVFileReader::ReadCSV(table, ',');
    Json records = Json::List();
    for (std::size_t row = 1; row < rows.size(); ++row) {
        Json record = Json::Object();
        for (std::size_t i = 0; i < rows[0].size() && i < rows[row].size(); ++i) {
            const std::string &name = rows[0][i], &cell = rows[row][i];
            if (cell.empty()) continue;
            auto column = std::ranges::find(known, name, &Column::name);
            bool isText = column != known.end() && column->isText;
            record.Set(name, isText ? Json(cell) : Json::Parse(cell).Or(Json(cell)));
        }
        if (record.Size() > 0) records.Add(std::move(record));
    }
    return records;
}

// Prints JSON on a single line, like each record in the content's files.
std::string Line(const Json& value) {
    std::vector<std::string> parts;
    for (const auto& [name, member] : value.Members()) parts.push_back(Json(name).Print() + ": " + Line(member));
    for (const Json& item : value.Items()) parts.push_back(Line(item));
    if (value.IsObject()) return "{" + Join(parts, ", ") + "}";
    return value.IsList() ? "[" + Join(parts, ", ") + "]" : value.Print();
}
std::string Lines(const Json& value, const std::string& indent) {
    if (!IsTable(value)) return Line(value);
    std::vector<std::string> lines;
    for (const Json& item : value.Items()) lines.push_back(indent + "  " + Line(item));
    return "[\n" + Join(lines, ",\n") + "\n" + indent + "]";
}
std::string FileOf(const Json& file) {
    if (!file.IsObject()) return Lines(file, "") + "\n";
    std::vector<std::string> members;
    for (const auto& [name, value] : file.Members())
        members.push_back("  " + Json(name).Print() + ": " + Lines(value, "  "));
    return "{\n" + Join(members, ",\n") + "\n}\n";
}

int Fail(const std::string& why) {
    fmt::print(stderr, "{}\n", why);
    return 1;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) return Fail("usage: catalogue_sheet CATALOGUE.json TABLE.csv, or the other way round");
    std::string from = arguments[1], to = arguments[2], catalogue = from.ends_with(".json") ? from : to;
    auto text = Files::Read(catalogue);
    if (!text) return Fail(text.Error());
    auto file = Json::Parse(*text);
    if (!file) return Fail(catalogue + ": " + file.Error());
    Json* records = RecordsOf(*file);
    if (!records) return Fail(catalogue + " has no list of records");
    std::string written;
    if (from == catalogue) {
        written = TableOf(*records);
    } else {
        auto table = Files::Read(from);
        if (!table) return Fail(table.Error());
        *records = RecordsFrom(*table, ColumnsOf(*records));
        written = FileOf(*file);
    }
    auto result = Files::WriteWhole(to, written);
    return result ? 0 : Fail(result.Error());
}
