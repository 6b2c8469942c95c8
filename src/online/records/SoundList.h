#pragma once
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/records/QV_Types.h"

// A list of an answer. An entry that can't be read is left out, and told: the others are as good without it.
template <class T>
struct SoundList : List<T> {
    void ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
        const Json told = node.Copy();
        for (const Json& one : told.Items()) {
            auto entry = engine::FromJson<Ptr<T>>(one);
            if (entry && *entry) this->push_back(*entry);
            else Log::Warn("Online", "an entry is left out: {}", entry ? "it is empty" : entry.Error());
        }
    }
};
