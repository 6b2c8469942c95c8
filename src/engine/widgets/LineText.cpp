/*
 * Splits a text into lines of words and key=value pairs, and reads short lists of numbers.
 * ReadLines cuts off one line after another and has ReadToken take tokens from it, moving a shared
 * position, until a comment or the end. Lines without content are dropped but still counted, so
 * the numbers match the source.
 */
#include "engine/widgets/LineText.h"

#include <charconv>

namespace engine {
namespace {

bool IsComment(std::string_view line, std::size_t at) {
    return line[at] == '#' && (at + 1 == line.size() || line[at + 1] == ' ' || line[at + 1] == '#');
}

// Quotes may start inside a token and are dropped: key="a b" gives key=a b, with `equals` at 3. An
// = that is quoted or comes first doesn't separate. The returned flag lets "" count as an empty
// word.
std::pair<std::string, bool> ReadToken(std::string_view line, std::size_t& at, std::size_t& equals) {
    std::string token;
    bool quoted = false, wasQuoted = false;
    equals = std::string::npos;
    for (; at < line.size(); ++at) {
        char c = line[at];
        if (quoted && c == '\\' && at + 1 < line.size()) {
            char next = line[++at];
            token += next == 'n' ? '\n' : next;
        } else if (c == '"') {
            quoted = !quoted, wasQuoted = true;
        } else if (!quoted && (c == ' ' || c == '\t')) {
            break;
        } else {
            if (c == '=' && !quoted && equals == std::string::npos && !token.empty()) equals = token.size();
            token += c;
        }
    }
    return {token, wasQuoted};
}

}  // namespace

const std::string* TextLine::Value(std::string_view key) const {
    // If a key occurs twice, the first one counts.
    for (auto& [name, value] : values)
        if (name == key) return &value;
    return nullptr;
}

std::vector<TextLine> ReadLines(std::string_view text) {
    std::vector<TextLine> lines;
    int number = 0;
    while (!text.empty()) {
        std::size_t end = std::min(text.find('\n'), text.size());
        std::string_view line = text.substr(0, end);
        // The last line may lack a line break, and removing more than is left would be undefined.
        text.remove_prefix(std::min(end + 1, text.size()));
        ++number;
        if (!line.empty() && line.back() == '\r') line.remove_suffix(1);
        TextLine read{number, 0, {}, {}};
        std::size_t at = line.find_first_not_of(" \t");
        if (at == line.npos) continue;
        read.indent = int(at);
        while (at < line.size() && !IsComment(line, at)) {
            std::size_t equals = 0;
            auto [token, quoted] = ReadToken(line, at, equals);
            if (equals != std::string::npos)
                read.values.emplace_back(token.substr(0, equals), token.substr(equals + 1));
            else if (!token.empty() || quoted) read.words.push_back(token);
            at = std::min(line.find_first_not_of(" \t", at), line.size());
        }
        if (!read.words.empty() || !read.values.empty()) lines.push_back(std::move(read));
    }
    return lines;
}

bool ReadNumbers(std::string_view text, float* numbers, int count, int* read) {
    int done = 0;
    const char *at = text.data(), *end = at + text.size();
    while (at != end && done < count) {
        auto [next, error] = std::from_chars(at, end, numbers[done]);
        if (error != std::errc()) return false;
        ++done;
        at = next;
        if (at != end && *at != ',' && *at != 'x') return false;
        if (at != end) ++at;
    }
    if (read) *read = done;
    // A text with more than `count` numbers leaves a rest and fails, though `numbers` has been
    // filled by then.
    return done > 0 && at == end;
}

}  // namespace engine
