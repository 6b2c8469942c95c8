#include "online/backend/OBClan.h"

#include "engine/base/Dates.h"
#include "engine/base/Text.h"
#include "online/backend/OBGiftRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

namespace {

// Seconds since 1970 of a date, or of a count of milliseconds.
std::int64_t SecondsOf(const Json& date) {
    if (date.IsNumber()) return date.Long() / 1000;
    std::string text = date.Text();
    if (text.find_first_not_of("0123456789") == text.npos) return ParseLong(text) / 1000;
    auto parsed = DateTime::Parse(text);
    return parsed ? parsed->UnixSeconds() : 0;
}

void ReadAmounts(const Json& data, OBClan::Amounts& amounts) {
    if (!data.IsObject()) return;
    amounts.clear();
    for (auto& [name, value] : data.Members())
        if (value) amounts[name] = value.Double();
}

std::string NeedGuid(const Json& data, std::string_view name) {
    std::string id = GuidDigits(Need(data, name).Text());
    if (id.empty()) throw std::runtime_error("\"" + std::string(name) + "\" is no identifier");
    return id;
}

}  // namespace

OBClan::OBClan(std::string_view given) {
    if (given.empty()) return;
    id = GuidDigits(given);
    if (id.empty()) throw std::invalid_argument("\"" + std::string(given) + "\" is no identifier of an alliance");
}

Ptr<OBClan> OBClan::Read(const Json& data) {
    auto clan = Make<OBClan>();
    clan->Update(data);
    return clan;
}

void OBClan::Update(const Json& data) {
    id = NeedGuid(data, "id");
    std::pair<const char*, std::string*> texts[] = {
        {"name", &name}, {"description", &description}, {"image_url", &image_url}, {"membership", &membership}};
    for (auto& [key, field] : texts)
        if (data.Has(key)) *field = data[key].Text();
    std::pair<const char*, int*> counts[] = {{"member_count", &member_count},
                                             {"min_member_count", &min_member_count},
                                             {"max_member_count", &max_member_count}};
    for (auto& [key, field] : counts) *field = data[key].Int(*field);
    npc = data["npc"].Bool(npc), deleted = data["deleted"].Bool(deleted);
    if (data["creation_time"]) created_on = SecondsOf(data["creation_time"]);
    if (const Json& given = data["attributes"]; given.IsObject()) {
        attributes.clear();
        for (auto& [key, value] : given.Members())
            attributes[key] = value.IsObject() || value.IsList() ? value.Print() : value.Text();
    }
    ReadAmounts(data["profile_scores"], scores);
    ReadAmounts(data["wallet"]["currencies"], currencies);
    if (data["owner"]) owner = OBUser::Read(data["owner"]);
    if (data["role"]) member_role = OBClanRole::Read(data["role"]);
}

OBClanRole OBClanRole::Read(const Json& data) {
    OBClanRole role{Need(data, "name").Text(), data["description"].Text(), {}};
    for (const Json& perm : data["perms"].Items()) role.perms.push_back(perm.Text());
    return role;
}

OBClanMember OBClanMember::Read(const Json& data) {
    const Json& owner = data["is_owner"];
    bool owns = owner.IsText() ? engine::EqualsIgnoreCase(owner.Text(), "true") : owner.Bool();
    return {OBUser::Read(data), owns ? "owner" : data["role"].Text()};
}

OBClanMembershipRequest OBClanMembershipRequest::Read(const Json& data) {
    return {NeedGuid(data, "request_id"), OBUser::Read(NeedObject(data, "user")), SecondsOf(data["expiry_time"])};
}

OBGroupInvite OBGroupInvite::Read(const Json& data) {
    return {NeedGuid(data, "id"), SecondsOf(data["sent_time"]), SecondsOf(data["expiry_time"]),
            data["clan"] ? OBClan::Read(data["clan"]) : nullptr, data["role"].Text()};
}

OBActivityRecord OBActivityRecord::Read(const Json& data) {
    return {Need(data, "activity_id").Text(), data["activity_type"].Text(), OBUser::Read(NeedObject(data, "creator")),
            std::make_shared<const Json>(data["extra_data"]), SecondsOf(Need(data, "creation_time"))};
}
