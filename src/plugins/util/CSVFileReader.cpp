#include "plugins/util/CSVFileReader.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

using engine::Replace;

namespace {

std::string Clean(std::string_view raw) {
    std::string field = raw.find('"') == raw.npos ? std::string(raw) : Replace(raw, "\"\"", "\"");
    return field.size() >= 2 && field.front() == '"' && field.back() == '"' ? field.substr(1, field.size() - 2) : field;
}

// Behind the quoted section that opens at `at`, or the end of the text.
std::size_t SkipQuoted(std::string_view text, std::size_t at) {
    for (++at; (at = text.find('"', at)) != text.npos;) {
        std::size_t run = std::min(text.find_first_not_of('"', at), text.size()) - at;
        if (run != 2) return at + (run >= 3 ? 3 : 1);  // three: a quote of the text, then the section's end
        at += 2;
    }
    return text.size();
}

}  // namespace

std::vector<CSVFileReader::Row> CSVFileReader::ReadCSV(std::string_view text, char separator) {
    std::vector<Row> rows;
    for (std::size_t position = 0; position < text.size();) rows.push_back(ParseCSVline(text, position, separator));
    return rows;
}

CSVFileReader::Row CSVFileReader::ParseCSVline(std::string_view text, std::size_t& position, char separator) {
    Row row;
    std::size_t start = position;
    const char ends[] = {separator, '\n', '"'};
    while ((position = text.find_first_of(std::string_view(ends, 3), position)) != text.npos) {
        if (text[position] == '"') {
            position = SkipQuoted(text, position);
            continue;
        }
        row.push_back(Clean(text.substr(start, position - start)));
        start = position + 1;
        if (text[position++] == '\n') return row;
    }
    position = text.size();
    if (start < text.size()) row.push_back(Clean(text.substr(start)));
    return row;
}

std::string CSVFileReader::ReadCSVfile(const std::string& path) {
    return Replace(Replace(Files::Read(path).Or({}), "\r\n", "\n"), "\r", "\n");
}

std::vector<CSVFileReader::Row> CSVFileReader::ReadMarkedCSV(std::string_view text) {
    std::vector<Row> rows;
    for (const std::string& line : Split(text, "[ln]")) rows.push_back(Split(line, "[*]"));
    return rows;
}

bool CSVFileReader::ReadKeyValueLine(std::string line, KeyValue& entry) {
    entry = {};
    if (std::size_t comment = line.rfind("//"); comment != line.npos) {
        entry.comment = DecodeString(Trim(std::string_view(line).substr(comment + 2)));
        line.resize(comment);
    }
    std::size_t equals = line.find('=');
    if (equals == line.npos) return false;
    entry.key = Trim(std::string_view(line).substr(0, equals));
    entry.value =
        DecodeString(Replace(Replace(Trim(std::string_view(line).substr(equals + 1)), "\r\n", "\n"), "\n", "\\n"));
    std::size_t bracket = entry.key.find(']');
    if (entry.key.size() > 2 && entry.key[0] == '[' && bracket != entry.key.npos) {
        entry.termType = entry.key.substr(1, bracket - 1);
        entry.key.erase(0, bracket + 1);
    }
    ValidateFullTerm(entry.key);
    return true;
}

OrderedMap<std::string, std::string> CSVFileReader::ReadKeyValueText(std::string_view text) {
    OrderedMap<std::string, std::string> values;
    KeyValue entry;
    for (const std::string& line : Split(Replace(Replace(text, "\r\n", "\n"), "\r", "\n"), '\n'))
        if (ReadKeyValueLine(line, entry) && !entry.key.empty() && !entry.value.empty())
            values[entry.key] = entry.value;
    return values;
}

std::string CSVFileReader::EncodeString(std::string_view text) {
    return Replace(Replace(Replace(text, "\r\n", "<\\n>"), "\r", "<\\n>"), "\n", "<\\n>");
}
std::string CSVFileReader::DecodeString(std::string_view text) { return Replace(text, "<\\n>", "\r\n"); }

void CSVFileReader::ValidateFullTerm(std::string& term) {
    term = Replace(term, "\\", "/");
    std::size_t first = term.find('/');
    if (first == term.npos) return;
    term = term.substr(0, first + 1) + Replace(std::string_view(term).substr(first + 1), "/", "");
}
