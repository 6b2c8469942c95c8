#pragma once
#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/ServiceCall.h"
#include "online/backend/WireText.h"

// Turns the fields of a call into a request. Include this header in sources only.
namespace callfields {

template <class T>
concept Map = requires {
    typename T::mapped_type;
}
&&!std::is_same_v<std::remove_const_t<T>, TextObject>;

// Calls visit(name, value) for each field of a call. The fields of a nested record are visited one by one.
template <class T, class V>
void ForEach(T& record, V&& visit) {
    ForEachField(record, [&](std::string_view name, auto& value) {
        if constexpr (engine::Record<decltype(value)>) ForEach(value, visit);
        else if constexpr (requires { T::Prefix; }) visit(std::string(T::Prefix).append(name), value);
        else visit(name, value);
    });
}

// How many other fields the path names before the field `name`. -1 if the path doesn't have it.
inline int PlaceOf(std::string_view name, std::string_view path) {
    std::size_t at = path.find("{" + std::string(name) + "}");
    return at == path.npos ? -1 : int(std::ranges::count(path.substr(0, at), '{'));
}

template <Map T>
std::string PrefixOf() {
    if constexpr (requires { T::Prefix; }) return std::string(T::Prefix);
    else return "";
}

template <class T>
std::string TextOf(const T& value) {
    if constexpr (std::is_same_v<T, bool>) return value ? "1" : "0";
    else if constexpr (std::is_arithmetic_v<T>) return NumberText(value);
    else if constexpr (std::is_same_v<T, std::string>) return value;
    else if constexpr (engine::json::IsOptional<T>::value) return value ? TextOf(*value) : "";
    else return value.empty() ? "" : WireJson(engine::ToJson(value));
}

// The name of the first field of the reply that isn't optional. Empty if there is none.
template <class Call>
std::string_view Needed() {
    std::string_view needed;
    const typename Call::Reply any{};
    if constexpr (engine::Record<typename Call::Reply>)
        ForEachField(any, [&]<class T>(std::string_view name, const T&) {
            if (needed.empty() && !engine::json::IsOptional<T>::value) needed = name;
        });
    return needed;
}

// Writes the call's fields into the path and the form. Empty fields are left out of the form, but not the empty entries
// of a map. Returns false if a value of the path is empty.
template <class Call>
bool Write(const Call& call, BaseRequest& request) {
    constexpr std::string_view path = Call::Way.path;
    auto open = std::ranges::count(path, '{');
    bool isWhole = true;
    ForEach(call, [&]<class T>(std::string_view name, const T& value) {
        if constexpr (Map<T>) {
            const std::string prefix = PrefixOf<T>();
            for (auto& [key, entry] : value)
                request.fields.emplace_back(key.starts_with(prefix) ? key : prefix + key, TextOf(entry));
        } else if constexpr (std::is_same_v<T, Repeated>) {
            for (const std::string& text : value) request.fields.emplace_back(name, text);
        } else if (std::string text = TextOf(value); PlaceOf(name, path) >= 0) {
            request.SetPart(name, text);
            --open, isWhole &= !text.empty();
        } else if (!text.empty()) request.fields.emplace_back(name, text);
    });
    if (open) throw std::logic_error(std::string(path) + " names a field that the call has not");
    return isWhole;
}

}  // namespace callfields
