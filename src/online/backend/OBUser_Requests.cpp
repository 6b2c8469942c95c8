// What a user can ask of the service about itself.
#include "engine/base/Dates.h"
#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

using Events::UserProfile;

void OBUser::FetchHistory(std::int64_t start, std::int64_t limit, SortOrder order, const std::string& tag) {
    BaseRequest(GET, "profile/{}/{}/history", {mode, id}, tag)
        .AddField("start", NumberText(start))
        .AddField("limit", NumberText(limit))
        .AddField("order", order == SortOrder::SORT_DESC ? "desc" : "asc")
        .Execute(
            [=, user = Self()](const Json& reply) {
                std::int64_t next = Need(reply, "paging")["next"]["start"].Long();
                std::vector<Ptr<OBHistoryRecord>> records;
                if (const Json& history = NeedObject(reply, "history"); Need(history, "count").Int() > 0)
                    for (const Json& entry : NeedList(history, "data").Items())
                        records.push_back(OBHistoryRecord::Read(entry, user));
                UserProfile::OnHistoryRetrieved(user, records, next, tag);
            },
            UserProfile::OnHistoryRequestFailed);
}

Ptr<OBHistoryRecord> OBHistoryRecord::Read(const Json& entry, Ptr<OBUser> owner) {
    auto record = Make<OBHistoryRecord>();
    record->owner = owner;
    record->result = Need(entry, "result").Text();
    record->sess_id = Need(entry, "sess_id").Text();
    record->league_id = entry["league_id"].Text();
    record->my_score = entry["score"].Double(-1);
    record->oppn_score = entry["oppn_score"].Double(-1);
    auto custom = [&](const char* side) {
        const Json& data = entry[side]["custom"];
        return data ? std::make_shared<const Json>(data) : nullptr;
    };
    record->my_custom_data = custom("extra");
    record->oppn_custom_data = custom("oppn_extra");
    auto seconds = [&](const char* name) {
        auto date = DateTime::Parse(entry[name].Text());
        return date ? date->UnixSeconds() : 0;
    };
    record->start_time_timestamp = seconds("start_time");
    record->end_time_timestamp = seconds("end_time");
    const Json& attributes = NeedObject(entry, "oppn");
    record->oppn = Make<OBUser>();
    record->oppn->UpdateAttribs(attributes.Has("attribs") ? attributes : Json::Object({{"attribs", attributes}}));
    if (entry["creator"]) record->creator = entry["creator"].Bool() ? owner : record->oppn;
    return record;
}

// ---- Scores ----

void OBProfileScores::Set(const Json& data) {
    if (Result<void> read = engine::ReadJson(data, *this); !read) throw std::runtime_error(read.Error());
}
void OBProfileScores::ReadFrom(const engine::JsonNode& data, engine::JsonReader& reader) {
    OrderedMap<std::string, std::optional<double>> fresh;
    reader.Read(data, fresh);
    if (!reader.Outcome()) return;
    scores.clear();
    for (auto& [name, value] : fresh)
        if (value) scores[name] = *value;
}
