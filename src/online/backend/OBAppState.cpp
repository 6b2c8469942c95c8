#include "online/backend/OBAppState.h"

#include "engine/base/Crypto.h"
#include "engine/base/Json.h"
#include "online/backend/WireText.h"

void OBAppStateEntry::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json entry = node.Copy(), &given = entry["value"];
    if (!entry.IsObject() || entry["key"].IsObject() || entry["key"].IsList()) return reader.Misfit(node, "an entry");
    key = entry["key"].Text(), last_modified = entry["last_modified"].Text();
    value = given.IsObject() || given.IsList() ? given.Print() : given.Text();
}

static std::string SumOf(const std::string& states) { return Crypto::Hex(Crypto::Sha1(states)); }

OBAppState::OBAppState(const engine::OrderedMap<std::string, std::string>& entries) {
    Json list = Json::List();
    for (auto& [key, value] : entries) list.Add(Json::Object({{"key", key}, {"value", value}}));
    states = WireJson(list), checksum = SumOf(states);
}
bool OBAppState::IsWhole() const { return checksum == SumOf(states); }
