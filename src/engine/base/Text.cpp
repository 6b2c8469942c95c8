/*
 * Splits, joins and changes texts, and reads numbers from them. `ReadLong` and `ReadDouble` do the
 * strict reading and return null on failure, and the number parsers beside them put the caller's
 * fallback in its place. `Bare` trims without copying, so its result is valid only as long as the
 * text it was given.
 */
#include "engine/base/Text.h"

#include <locale.h>
#include <wctype.h>

#include <charconv>
#include <cmath>
#include <limits>
#include <utility>

namespace engine {
namespace {

constexpr std::string_view blanks = " \t\r\n\v\f";

std::string_view Bare(std::string_view text) {
    std::size_t from = text.find_first_not_of(blanks);
    if (from == text.npos) return {};
    return text.substr(from, text.find_last_not_of(blanks) - from + 1);
}

template <class T>
T ParseWhole(std::string_view text, T fallback) {
    // Reads 64 bits first and then checks the range, so "3000000000" gives the fallback for an int
    // instead of a wrapped number.
    auto value = ReadLong(text);
    return value && *value >= std::numeric_limits<T>::min() && *value <= std::numeric_limits<T>::max() ? T(*value)
                                                                                                       : fallback;
}

}  // namespace

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    // An empty separator would be found at the start again and again, and the loop would never
    // end.
    if (separator.empty()) return {std::string(text)};
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

std::vector<std::string> SplitAny(std::string_view text, std::string_view separators) {
    std::vector<std::string> pieces;
    // Each separator character cuts by itself, so "a, b" split at ", " gives "a", "" and "b".
    for (std::size_t end; (end = text.find_first_of(separators)) != text.npos; text.remove_prefix(end + 1))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

std::string Join(const std::vector<std::string>& pieces, std::string_view separator) {
    std::string text;
    for (std::size_t i = 0; i < pieces.size(); ++i) (text += i ? separator : "") += pieces[i];
    return text;
}

std::string BreakLines(std::string_view text, std::size_t longest) {
    std::string lines(text);
    std::size_t begin = 0, blank = std::string::npos;  // start of this line, and the last place where it can be broken
    for (std::size_t i = 0; i < lines.size(); ++i) {
        if (lines[i] == '\n') begin = i + 1, blank = std::string::npos;
        if (lines[i] == ' ') blank = i;
        // Breaks at the last blank once the line is too long: "aaa bbb ccc" with 7 becomes "aaa
        // bbb" and "ccc". A longer word stays whole, as it has no blank. Just after a line break
        // `i - begin` wraps to a huge number, but `blank` is npos then, so nothing is broken.
        if (i - begin < longest || blank == std::string::npos) continue;
        lines[blank] = '\n';
        begin = std::exchange(blank, std::string::npos) + 1;
    }
    return lines;
}
std::string Trim(std::string_view text) { return std::string(Bare(text)); }

std::string Replace(std::string_view text, std::string_view what, std::string_view by) {
    // Inserted text isn't searched again: replacing "aa" by "b" in "aaa" gives "ba".
    return what.empty() ? std::string(text) : Join(Split(text, what), by);
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
    return lower;
}
std::string ToUpper(std::string_view text) {
    static const locale_t letters = [] {
        const locale_t all = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
        return all ? all : newlocale(LC_CTYPE_MASK, "C", nullptr);
    }();
    std::u32string upper = Utf8::Decode(text);
    // Maps one character to one, so a letter such as "ß", whose upper case takes two, can't
    // expand.
    for (char32_t& letter : upper) letter = char32_t(towupper_l(wint_t(letter), letters));
    return Utf8::Encode(upper);
}
bool EqualsIgnoreCase(std::string_view a, std::string_view b) {
    return a.size() == b.size() && ToLower(a) == ToLower(b);
}

std::optional<std::int64_t> ReadLong(std::string_view text) {
    text = Bare(text);
    // `from_chars` refuses a leading plus, so it is dropped here. "+-5" keeps it and fails.
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    std::int64_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    return value;
}

std::optional<double> ReadDouble(std::string_view text) {
    text = Bare(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
    std::string plain;
    // Drops commas if the first one is neither at the start nor after the point. "1,234.5" gives
    // 1234.5, while "1.5,2" fails. Group sizes aren't checked, so "1,5" reads as 15.
    if (std::size_t comma = text.find(','); comma != text.npos && comma > 0 && comma < text.find('.')) {
        for (char c : text)
            if (c != ',') plain += c;
        // `text` now points into `plain`, which must therefore outlive this block.
        text = plain;
    }
    double value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (text.empty() || error != std::errc() || end != text.data() + text.size()) return {};
    // `from_chars` also accepts "inf" and "nan".
    if (!std::isfinite(value)) return {};
    return value;
}

int ParseInt(std::string_view text, int fallback) { return ParseWhole<int>(text, fallback); }
std::int64_t ParseLong(std::string_view text, std::int64_t fallback) { return ReadLong(text).value_or(fallback); }
double ParseDouble(std::string_view text, double fallback) { return ReadDouble(text).value_or(fallback); }
float ParseFloat(std::string_view text, float fallback) {
    auto value = ReadDouble(text);
    // "1e300" fits a double but becomes infinite as a float, so it gives the fallback.
    return value && std::isfinite(float(*value)) ? float(*value) : fallback;
}
bool ParseBool(std::string_view text, bool fallback) {
    text = Bare(text);
    if (EqualsIgnoreCase(text, "true")) return true;
    return EqualsIgnoreCase(text, "false") ? false : fallback;
}

}  // namespace engine
