#pragma once
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/Text.h"

// Saved records join their fields with signs such as ^ # ~ ; and |. A text that may hold one of them is written with
// each as a percent sign and two digits.
namespace SaveText {

std::string Escape(std::string_view text);
std::string Unescape(std::string_view text);

// A record's fields in their order. What the text lacks or what can't be read keeps its value.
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

}  // namespace SaveText
