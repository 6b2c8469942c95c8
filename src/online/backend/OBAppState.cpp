#include "online/backend/OBAppState.h"

#include "engine/base/Crypto.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

void OBAppStateEntry::ReadFrom(const engine::JsonNode& node, engine::JsonReader&) {
    const Json entry = node.Copy(), &given = entry["value"];
    key = entry["key"].Text(), last_modified = entry["last_modified"].Text();
    value = given.IsObject() || given.IsList() ? given.Print() : given.Text();
}

OBAppState OBAppState::Read(const Json& reply, const char* entries) {
    return {Need(reply, "version").Text(),
            engine::FromJson<std::vector<OBAppStateEntry>>(NeedList(reply, entries)).Or({}),
            reply["revision"].Long(-1)};
}

std::string OBAppState::KeyList(const std::vector<std::string>& keys) {
    Json list = Json::List();
    for (const std::string& key : keys) list.Add(key);
    return WireJson(list);
}

void OBAppState::AddStates(BaseRequest& request, const std::string& version,
                           const OrderedMap<std::string, std::string>& states) {
    Json list = Json::List();
    for (auto& [key, value] : states) list.Add(Json::Object({{"key", key}, {"value", value}}));
    std::string text = WireJson(list);
    request.AddField("version", version).AddField("checksum_method", "sha1").AddField("states", text);
    request.AddField("checksum", Crypto::Hex(Crypto::Sha1(text)));
}
