#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Enum.h"

// Numbers look the same, whatever the machine's locale.
namespace engine {

// Keeps empty pieces: "a,,b" gives three, and "" gives one.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
inline std::vector<std::string> Split(std::string_view text, char separator) {
    return Split(text, std::string_view(&separator, 1));
}
std::vector<std::string> SplitAny(std::string_view text, std::string_view separators);  // at any of these characters
std::string Join(const std::vector<std::string>& pieces, std::string_view separator);
std::string Trim(std::string_view text);
// Replaces blanks by line breaks, to keep lines within `longest` bytes.
std::string BreakLines(std::string_view text, std::size_t longest);
std::string Replace(std::string_view text, std::string_view what, std::string_view by);
std::string ToLower(std::string_view text);  // changes only the letters A to Z
std::string ToUpper(std::string_view text);  // also changes letters beyond A to Z, whatever the machine's locale
bool EqualsIgnoreCase(std::string_view a, std::string_view b);

// Reads a number that fills the whole text, except for white space around it. Returns null for any other text and if
// the type can't hold the value. `ReadDouble` also allows commas between the digits.
std::optional<std::int64_t> ReadLong(std::string_view text);
std::optional<double> ReadDouble(std::string_view text);
int ParseInt(std::string_view text, int fallback = 0);
std::int64_t ParseLong(std::string_view text, std::int64_t fallback = 0);
float ParseFloat(std::string_view text, float fallback = 0);
double ParseDouble(std::string_view text, double fallback = 0);
bool ParseBool(std::string_view text, bool fallback = false);  // reads "true" or "false", in upper or lower case

std::string NumberText(float value);   // at most 7 significant digits
std::string NumberText(double value);  // at most 15 significant digits
template <class T>
std::string NumberText(T value) requires std::is_integral_v<T> {
    return std::to_string(value);
}

class TextArgument {
public:
    TextArgument(std::string_view text) : kind_(Kind::Text), text_(text) {}
    TextArgument(const std::string& text) : TextArgument(std::string_view(text)) {}
    TextArgument(const char* text) : TextArgument(std::string_view(text ? text : "")) {}
    TextArgument(bool value) : TextArgument(std::string_view(value ? "True" : "False")) {}
    TextArgument(float value) : kind_(Kind::Float), decimal_(value) {}
    TextArgument(double value) : kind_(Kind::Double), decimal_(value) {}
    template <class T>
    TextArgument(T value) requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
        : kind_(Kind::Whole), whole_(std::int64_t(value)) {}
    template <NamedEnum E>
    TextArgument(E value)
        : kind_(NameOf(value).empty() ? Kind::Whole : Kind::Text), text_(NameOf(value)), whole_(int(value)) {}

    std::string Show(std::string_view format) const;

private:
    enum class Kind { Text, Whole, Float, Double };
    Kind kind_;
    std::string_view text_;
    std::int64_t whole_ = 0;
    double decimal_ = 0;
};

// For texts that players read. Fills placeholders such as "{0}", which can say how to print a number: "{0:n0}",
// "{1:0.##}" or "{2:D2}". If one can't be filled, the text is returned unchanged.
std::string FormatList(std::string_view pattern, const std::vector<TextArgument>& values);
template <class... Args>
std::string FormatText(std::string_view pattern, const Args&... values) {
    return FormatList(pattern, {TextArgument(values)...});
}

namespace Utf8 {
std::u32string Decode(std::string_view text);  // broken bytes become U+FFFD
std::string Encode(std::u32string_view text);
std::string Encode(char32_t character);
std::size_t Length(std::string_view text);  // in characters
std::string Cut(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);
bool IsValid(std::string_view text);
std::string_view WithoutMark(std::string_view text);  // drops the byte order mark that some editors put first
}  // namespace Utf8

}  // namespace engine

using engine::FormatText;
using engine::Join;
using engine::NumberText;
using engine::ParseBool;
using engine::ParseDouble;
using engine::ParseFloat;
using engine::ParseInt;
using engine::ParseLong;
using engine::Split;
using engine::ToLower;
using engine::ToUpper;
using engine::Trim;
namespace Utf8 = engine::Utf8;
