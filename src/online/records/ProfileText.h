#pragma once
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/records/QV_Types.h"

// Include this file in sources only.
namespace profile {

inline std::string Text(const TextMap& attributes, std::string_view name) {
    const std::string* value = attributes.Find(name);
    return value ? *value : "";
}
// "gameData_level" -> "level"; empty if the name doesn't begin with the prefix.
inline std::string After(const std::string& name, std::string_view prefix) {
    return name.starts_with(prefix) ? engine::Replace(name, prefix, "") : "";
}
// Reads a JSON object of texts into the map. An unreadable text doesn't change the map.
inline void ReadMap(const std::string& text, TextMap& map) {
    if (text.empty()) return;
    if (Result<TextMap> read = engine::FromJson<TextMap>(text)) map = *std::move(read);
}
// Reads the name of an enumeration's member, in upper or lower case, or its number.
template <engine::NamedEnum E>
E Named(std::string_view text, E fallback) {
    for (E value : engine::EnumValues<E>())
        if (engine::EqualsIgnoreCase(engine::NameOf(value), text)) return value;
    return engine::ParseEnum(text, fallback);
}
inline bool IsGuest(const std::string& roles) { return roles.find("Guest") != std::string::npos; }
inline std::string WithoutGuest(const std::string& roles) {
    std::vector<std::string> kept = Split(roles, ',');
    std::erase(kept, "Guest");
    return Join(kept, ",");
}

// The name under which other players see the player. `text` returns an attribute of the public profile.
std::string ShownName(const std::function<std::string(std::string_view)>& text);

}  // namespace profile
