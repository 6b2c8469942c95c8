#include "online/records/ActivityCalls.h"

#include "online/backend/QV_SignedIn.h"
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/records/QV_User.h"

void QV_Activity::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    ReadTold(told, "activity_id", id, "activity_type", type, "creator", creator);
    if (id.empty() || !creator) return reader.Misfit(node, "an activity");
    for (auto& [name, value] : told["extra_data"].Members()) data[name] = value.Text();
    creationTimeStamp = WireSeconds(told["creation_time"]);
    if (!IsWireDate(told["creation_time"])) reader.Misfit(node, "the time of an activity");
}

PostActivity PostActivity::Own(const std::string& type, const TextMap& data) {
    PostActivity post{QV_SignedIn::Me(), ToUpper(type)};
    for (auto& [name, value] : data) post.extra_data[name] = value;
    return post;
}
