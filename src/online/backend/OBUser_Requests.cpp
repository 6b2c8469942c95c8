// What a user can ask of the service about itself.
#include "engine/base/Dates.h"
#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBAppState.h"
#include "online/backend/OBHistoryRecord.h"
#include "online/backend/OBManager.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

using Events::UserProfile;

void OBUser::Create(const std::string& mode, const std::string& id, const Attributes& attributes,
                    const std::string& tag) {
    auto user = Make<OBUser>(mode, id);
    for (auto& [name, value] : attributes) user->attribs_[name] = value;
    user->attribs_[getModeForService(mode)] = id;  // it names the new user, whatever the caller's list says
    BaseRequest request(POST, "profile/{}/{}/new", {mode, id}, tag);
    for (auto& [name, value] : user->attribs_) request.AddField("attrib:" + name, value);
    request.Execute([=](const Json&) { UserProfile::OnProfileCreated(user, tag); },
                    UserProfile::OnProfileCreationFailed);
}

void OBUser::Login(const std::string& password, const std::string& tag) {
    BaseRequest request(POST, "profile/{}/{}/login", {mode, id}, tag);
    if (!password.empty()) request.AddField("password", password);
    request.Execute(
        [=, user = Self()](const Json&) {
            OBManager::User = user;
            user->FetchProfile(true, tag);
        },
        UserProfile::OnLoginFailed);
}

void OBUser::Logout(const std::string& tag) {
    BaseRequest(GET, "profile/{}/{}/logout", {mode, id}, tag)
        .Execute([=, user = Self()](const Json&) { UserProfile::OnLogoutSucceeded(user, tag); },
                 UserProfile::OnLogoutFailed);
}

void OBUser::RefreshProfile(const std::string& tag) { FetchProfile(false, tag); }
void OBUser::FetchProfile(bool loginFlow, const std::string& tag) {
    BaseRequest(GET, "profile/{}/{}", {mode, id}, tag)
        .Execute(
            [=, user = Self()](const Json& reply) {
                const std::string* name = user->Attribute(getModeForService(user->mode));
                const Json& told = reply["attribs"][getModeForService(user->mode)];
                if (name && told && !engine::EqualsIgnoreCase(*name, told.Text()))
                    throw std::runtime_error("it tells of another user");  // who would be taken for this one
                user->Update(reply);
                (loginFlow ? UserProfile::OnLoginSucceeded : UserProfile::OnProfileRetrieved)(user, tag);
            },
            UserProfile::OnProfileRetrievalFailed);
}

void OBUser::UpdateProfile(const std::string& tag) {
    if (changed_.empty()) return;
    BaseRequest request(POST, "profile/{}/{}", {mode, id}, tag);
    for (auto& [name, value] : changed_) request.AddField("attrib:" + name, value);
    request.Execute(
        [=, user = Self(), sent = changed_](const Json&) {
            const std::string* newId = sent.Find(getModeForService(user->mode));
            if (newId && !newId->empty()) user->id = *newId;
            for (auto& [name, value] : sent)  // what changed again meanwhile waits for the next time
                if (const std::string* now = user->changed_.Find(name); now && *now == value)
                    user->changed_.erase(name);
            UserProfile::OnProfileUpdated(user, tag);
        },
        UserProfile::OnProfileUpdateFailed);
}

void OBUser::DeleteAttrs(const std::vector<std::string>& names, const std::string& tag) {
    BaseRequest request(POST, "profile/{}/{}/attribs/delete", {mode, id}, tag);
    for (const std::string& name : names) request.AddField("attrib", name);
    request.Execute(
        [=, user = Self()](const Json&) {
            for (const std::string& name : names) user->attribs_.erase(name);
            UserProfile::OnProfileAttrsDeleted(user, tag);
        },
        UserProfile::OnProfileAttrsDeletionFailed);
}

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

void OBProfileScores::Apply(const OrderedMap<std::string, std::string>& updates) {
    for (auto& [name, text] : updates) {
        bool relative = text.starts_with("+") || text.starts_with("-");
        double amount = ParseDouble(relative ? text.substr(1) : text);
        scores[name] = !relative ? amount : text.front() == '+' ? scores[name] + amount : scores[name] - amount;
    }
}

// ---- Stored data ----

void OBUser::ListAppStateKeys(const std::string& version, const std::string& tag) {
    BaseRequest(GET, "storage/{}/{}/{}/keys", {mode, id, version}, tag)
        .Execute(
            [=, user = Self()](const Json& reply) {
                std::vector<std::string> keys;
                for (const Json& key : reply["keys"].Items()) keys.push_back(key.Text());
                Events::Storage::OnStateKeysRetrieved(user, reply["version"].Text(version), keys, tag);
            },
            Events::Storage::OnStateKeyRetrievalFailed);
}

void OBUser::FetchAppState(const std::string& version, const std::optional<std::vector<std::string>>& keys,
                           const std::string& tag) {
    BaseRequest request(GET, "storage/{}/{}/{}", {mode, id, version}, tag);
    if (keys) request.AddField("keys", OBAppState::KeyList(*keys));
    request.Execute(
        [=, user = Self()](const Json& reply) {
            OBAppState state = OBAppState::Read(reply, "states");
            state.whole = !keys;
            Events::Storage::OnStateRetrieved(user, version, state, tag);
        },
        Events::Storage::OnStateRetrievalFailed);
}

void OBUser::UpdateAppState(const Attributes& states, const std::string& version, const std::string& tag,
                            std::int64_t revision) {
    BaseRequest request(POST, "storage/{}/{}/{}", {mode, id, version}, tag);
    OBAppState::AddStates(request, version, states);
    if (revision >= 0) request.AddField("revision", NumberText(revision));
    request.Execute(
        [=, user = Self()](const Json& reply) {
            Events::Storage::OnStateUpdated(user, version, OBAppState::Read(reply, "updated_states"), tag);
        },
        Events::Storage::OnStateUpdateFailed);
}
