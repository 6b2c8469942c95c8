#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Text.h"

// Saves records as one line of text, with the fields in a fixed order between separators: "3|1|-1". Records saved by
// older versions may have fewer fields. Enumerations are written as numbers.
namespace TextRecord {

template <class T>
void Append(std::string& text, const T& field) {
    if constexpr (std::is_enum_v<T> || std::is_same_v<T, bool>) text += std::to_string(int(field));
    else if constexpr (std::is_convertible_v<const T&, std::string_view>) text += std::string_view(field);
    else text += NumberText(field);
}

// Returns "a|b|c".
template <class First, class... More>
std::string Join(std::string_view separator, const First& first, const More&... more) {
    std::string text;
    Append(text, first);
    ((text += separator, Append(text, more)), ...);
    return text;
}

// Returns "a|b|c|".
template <class... Fields>
std::string JoinEnded(std::string_view separator, const Fields&... fields) {
    std::string text;
    ((Append(text, fields), text += separator), ...);
    return text;
}

template <class T>
void Read(std::string_view text, T& field) {
    if constexpr (std::is_enum_v<T>) field = T(ParseInt(text));
    else if constexpr (std::is_same_v<T, std::string>) field = text;
    else if constexpr (std::is_same_v<T, float>) field = ParseFloat(text);
    else if constexpr (std::is_same_v<T, double>) field = ParseDouble(text);
    else if constexpr (std::is_same_v<T, bool>) field = text == "1";
    else if constexpr (sizeof(T) == 4) field = ParseInt(text);
    else field = ParseLong(text);
}

// Calls take(piece) for each piece between the separators, including empty ones.
template <class F>
void ForEachPiece(std::string_view text, std::string_view separator, F take) {
    for (std::size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + separator.size()))
        take(text.substr(0, end));
    take(text);
}

// Reads fields from a text. A field that is missing in the text keeps its value, and one that can't be read becomes 0.
// An empty text changes nothing.
template <class... Fields>
void Load(std::string_view text, std::string_view separator, Fields&... fields) {
    bool more = !text.empty();
    auto next = [&](auto& field) {
        if (!more) return;
        std::size_t end = text.find(separator);
        more = end != text.npos;
        Read(text.substr(0, end), field);
        if (more) text.remove_prefix(end + separator.size());
    };
    (next(fields), ...);
}

// Reads a text that `JoinEnded` has written, with a separator at its end.
template <class... Fields>
void LoadEnded(std::string_view text, std::string_view separator, Fields&... fields) {
    if (text.ends_with(separator)) text.remove_suffix(separator.size());
    Load(text, separator, fields...);
}

// ---- records that list their fields with SAVED ----

// The type that SAVED returns.
template <class T>
concept SavedList = requires(const T& saved) {
    saved([](auto&...) {});
};
std::string Join(std::string_view separator, const SavedList auto& saved) {
    return saved([&](auto&... fields) { return Join(separator, fields...); });
}
std::string JoinEnded(std::string_view separator, const SavedList auto& saved) {
    return saved([&](auto&... fields) { return JoinEnded(separator, fields...); });
}
void Load(std::string_view text, std::string_view separator, const SavedList auto& saved) {
    saved([&](auto&... fields) { Load(text, separator, fields...); });
}
void LoadEnded(std::string_view text, std::string_view separator, const SavedList auto& saved) {
    saved([&](auto&... fields) { LoadEnded(text, separator, fields...); });
}

// Replaces characters that are used as separators (such as ^ # ~ ; |) by a percent sign and two digits.
std::string Escape(std::string_view text);
std::string Unescape(std::string_view text);

// `PackFields` writes all fields of a record that uses FIELDS, and `ReadFields` reads them. A field that is missing or
// can't be read keeps its value.
template <class T>
std::string PackFields(const T& record, std::string_view separator) {
    std::string text;
    ForEachField(record, [&](std::string_view, const auto& value) {
        if constexpr (std::is_same_v<std::remove_cvref_t<decltype(value)>, std::string>) text += Escape(value);
        else if constexpr (std::is_same_v<std::remove_cvref_t<decltype(value)>, bool>) text += value ? '1' : '0';
        else if constexpr (std::is_enum_v<std::remove_cvref_t<decltype(value)>>) text += NumberText(Number(value));
        else text += NumberText(value);
        text += separator;
    });
    text.resize(text.size() - separator.size());
    return text;
}
template <class T>
void ReadFields(std::string_view text, T& record, std::string_view separator) {
    if (text.empty()) return;
    std::vector<std::string> fields = Split(text, separator);
    std::size_t next = 0;
    ForEachField(record, [&]<class V>(std::string_view, V& value) {
        if (next >= fields.size()) return;
        const std::string& field = fields[next++];
        if constexpr (std::is_same_v<V, std::string>) value = Unescape(field);
        else if constexpr (std::is_same_v<V, bool>) value = field == "1";
        else if constexpr (std::is_floating_point_v<V>) value = V(ParseDouble(field, value));
        else value = V(ParseLong(field, std::int64_t(value)));
    });
}

}  // namespace TextRecord
