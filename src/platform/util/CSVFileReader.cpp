#include "platform/util/CSVFileReader.h"

#include "engine/base/Files.h"
#include "engine/base/Text.h"

using engine::Replace;

namespace {

std::string Clean(std::string_view raw) {
    std::string field = raw.find('"') == raw.npos ? std::string(raw) : Replace(raw, "\"\"", "\"");
    return field.size() >= 2 && field.front() == '"' && field.back() == '"' ? field.substr(1, field.size() - 2) : field;
}

// Returns the position after the quoted section that starts at `at`, or the end of the text. May stop at an escaped
// quote inside the section; the caller then goes on from there.
std::size_t SkipQuoted(std::string_view text, std::size_t at) {
    for (++at; (at = text.find('"', at)) != text.npos;) {
        std::size_t run = std::min(text.find_first_not_of('"', at), text.size()) - at;
        if (run != 2) return at + (run >= 3 ? 3 : 1);  // three quotes are an escaped one and the end of the section
        at += 2;
    }
    return text.size();
}

}  // namespace

Result<std::string> CSVFileReader::ReadCSVfile(const std::string& path) {
    const std::string text = TRY(engine::Files::Read(path));
    return Replace(Replace(Utf8::WithoutMark(text), "\r\n", "\n"), "\r", "\n");
}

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
