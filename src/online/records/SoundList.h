#pragma once
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/records/QV_Types.h"

// A list in an answer. An entry that can't be read is logged and left out, so that the others can still be used.
template <class Entry>
struct SoundEntries : std::vector<Entry> {
    int told = 0;  // number of all entries, with unreadable ones

    void ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
        const Json all = node.Copy();
        if (all && !all.IsList()) return reader.Misfit(node, "a list");
        told = int(all.Size());
        for (const Json& one : all.Items()) {
            auto entry = engine::FromJson<Entry>(one);
            if (entry && one) this->push_back(*entry);
            else Log::Warn("Online", "an entry is left out: {}", entry ? "it is empty" : entry.Error());
        }
    }
};
template <class T>
using SoundList = SoundEntries<Ptr<T>>;
