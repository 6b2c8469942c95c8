#include "online/backend/OBAppState.h"

#include "engine/base/Crypto.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

OBAppState OBAppState::Read(const Json& reply, const char* entries) {
    OBAppState state{Need(reply, "version").Text(), {}, reply["revision"].Long(-1)};
    for (const Json& entry : NeedList(reply, entries).Items()) {
        const Json& value = entry["value"];
        state.entries.push_back({entry["key"].Text(), value.IsObject() || value.IsList() ? value.Print() : value.Text(),
                                 entry["last_modified"].Text()});
    }
    return state;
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
