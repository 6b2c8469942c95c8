#pragma once
#include "engine/base/Json.h"
#include "engine/base/Text.h"

// Reads members of an answer into variables of any type:
//   ReadTold(told, "sess_id", id, "oppn", user, "score.you", own);
// A variable keeps its value if its member is missing, null or unreadable. Include this header in sources only.
template <class T, class... Rest>
void ReadTold(const engine::Json& told, std::string_view path, T& field, Rest&&... rest) {
    const engine::Json* value = &told;
    for (const std::string& name : engine::Split(path, '.')) value = &(*value)[name];
    if (*value)
        if (auto read = engine::FromJson<T>(*value)) field = *std::move(read);
    if constexpr (sizeof...(rest) > 0) ReadTold(told, rest...);
}

// Reads all fields that a record lists in FIELDS. In that list, `CALLED` may name a path: CALLED(score.you) own.
template <engine::Record T>
void ReadTold(const engine::Json& told, T& record) {
    ForEachField(record, [&](std::string_view path, auto& field) { ReadTold(told, path, field); });
}
