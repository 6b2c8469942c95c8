#include "online/clan/QV_Clan.h"

#include <algorithm>
#include <array>

#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "online/backend/OBClan.h"
#include "online/backend/WireText.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/clan/QV_ClanPerformanceRewards.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/clan/QV_ClanWallet.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

namespace {

constexpr std::string_view CustomPrefix = "_custom_";

std::string Unquoted(const std::string& text) { return Trim(engine::Replace(text, "\"", "")); }
void TakeText(const std::string& given, std::string& field) {
    if (!given.empty()) field = Unquoted(given);
}

// What the service itself knows of an alliance; everything else is an attribute.
bool IsStandard(std::string_view name) {
    static constexpr std::array names{"name",         "description",  "image_url",        "npc",
                                      "membership",   "member_count", "min_member_count", "max_member_count",
                                      "join_credits", "join_taxes",   "activity_credits", "activity_taxes",
                                      "resources",    "attributes"};
    return std::find(names.begin(), names.end(), name) != names.end();
}
std::string CustomKey(const std::string& name) {
    return name.starts_with(CustomPrefix) ? name : std::string(CustomPrefix) + name;
}

}  // namespace

QV_Clan::QV_Clan()
    : profileScores(Make<QV_ClanProfileScores>()),
      wallet(Make<QV_ClanWallet>()),
      requests(Make<QV_ClanJoinRequests>()),
      activities(Make<QV_ClanActivities>(*this)),
      locks(Make<QV_ClanLocks>()),
      rewards(Make<QV_ClanPerformanceRewards>()) {}
QV_Clan::~QV_Clan() { rewards->Clear(); }  // others may hold them still

Ptr<QV_Clan> QV_Clan::Create(const OBClan& clan) {
    auto made = Make<QV_Clan>();
    made->CopyFrom(clan);
    return made;
}
Ptr<QV_Clan> QV_Clan::Create(const std::string& id, const std::string& name, ::ClanPrivacy privacy) {
    if (id.empty() || name.empty() || privacy == ::ClanPrivacy::none) return nullptr;
    auto made = Make<QV_Clan>();
    made->id = id, made->name = name, made->privacy = privacy;
    return made;
}
Ptr<OBClan> QV_Clan::Get_OBClan() {
    if (!obClan_ || obClan_->id != id) obClan_ = Make<OBClan>(id);
    return obClan_;
}

void QV_Clan::CopyFrom(const OBClan& clan) {
    id = clan.id;
    TakeText(clan.name, name), TakeText(clan.description, description), TakeText(clan.image_url, picUrl);
    if (clan.created_on) creationTime = DateTime::FromUnixSeconds(clan.created_on);
    memberMin = clan.min_member_count, memberMax = clan.max_member_count, memberCount = clan.member_count;
    bIsBot = clan.npc, IsDeleted = clan.deleted;
    privacy = profile::Named(Unquoted(clan.membership), privacy);
    if (!clan.attributes.empty()) CopyAttributes(clan);
    if (clan.owner && !clan.owner->attribs().empty()) {
        if (owner) owner->CopyFrom(clan.owner);
        else owner = QV_User::Create(clan.owner, id, name, "owner");
    }
    profileScores->CopyFrom(clan);
    for (auto& [currency, amount] : clan.currencies) wallet->currencies[currency] = amount;
    FindYou(clan);
}

void QV_Clan::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    if (GuidDigits(told["id"].Text()).empty()) return reader.Misfit(node, "an alliance");
    CopyFrom(*OBClan::Read(told));
}

void QV_Clan::CopyAttributes(const OBClan& clan) {
    std::pair<const char*, std::string*> texts[] = {
        {"tag", &tag}, {"country", &country}, {"customData", &customData}, {"extras", &extras}};
    for (auto& [key, field] : texts)
        if (const std::string* value = clan.attributes.Find(key)) *field = *value;
    if (const std::string* events = clan.attributes.Find("existingEventsData"))
        profile::ReadMap(*events, existingEventsData);
    customAttributes_.clear();
    for (auto& [key, value] : clan.attributes)
        if (key.starts_with(CustomPrefix)) customAttributes_[engine::Replace(key, CustomPrefix, "")] = value;
}

// The player's own record among the members, as far as the alliance's record tells of it.
void QV_Clan::FindYou(const OBClan& clan) {
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (!you && service && service->player && service->player->clan.Get() == this) {
        you = QV_User::Create(QV_AsyncMultiplayer::userName, QV_Login_Type::UserName);
        if (!you) return;
        you->clanId = id, you->clanName = name;
        you->clanRole = engine::ParseEnum<::ClanRole>(clan.member_role.name, ::ClanRole::member);
    }
    if (!you || !owner || owner->userName.empty()) return;
    you->bIsClanOwner = you->IsMatched(owner->userName);
    if (you->bIsClanOwner) you->clanRole = ::ClanRole::owner;
}

void QV_Clan::Clear() {
    id.clear(), name.clear(), tag.clear(), description.clear(), country.clear(), picUrl.clear();
    customData.clear(), extras.clear();
    existingEventsData.clear(), savedData.clear(), customAttributes_.clear();
    owner = you = nullptr;
    members.clear();
    MembersRefreshTimestamp = 0;
    *profileScores = {}, wallet->currencies.clear();
    requests->Empty(), activities->Clear(), locks->Clear(), rewards->Clear();
    obClan_ = nullptr;
}

// ---- Members ----

void QV_Clan::CopyMembersFrom(const std::vector<OBClanMember>& list) {
    if (list.empty()) return;
    members.clear();
    for (auto& [user, givenRole] : list) {
        std::string role = givenRole;
        if (const std::string* known = user->Attribute("clanMiscData"); role.empty() && known) {
            TextMap misc;  // the member's own game noted it
            profile::ReadMap(*known, misc);
            if (const std::string* noted = misc.Find("clan_role"); noted && *noted != "owner") role = *noted;
        }
        if (auto member = QV_User::Create(user, id, name, role)) TakeIn(member);
    }
    MembersRefreshTimestamp = GameClock::Seconds();
}

void QV_Clan::AddMember(Ptr<QV_User> user, ::ClanRole role) {
    if (!user || user->userName.empty() || HasMember(user->userName)) return;
    if (role != ::ClanRole::none) user->clanRole = role, user->clanId = id, user->clanName = name;
    TakeIn(user);
}

void QV_Clan::TakeIn(const Ptr<QV_User>& member) {
    members.push_back(member);
    memberCount = int(members.size());
    if (owner && !owner->userName.empty()) {
        member->bIsClanOwner = member->IsMatched(owner->userName);
        if (member->bIsClanOwner) member->clanRole = ::ClanRole::owner;
    }
    if (member->IsMatched(QV_AsyncMultiplayer::userName)) you = member;
    requests->RemoveRequests(member->userName);
}

void QV_Clan::RemoveMember(const std::string& userName) {
    if (auto member = GetMember(userName)) {
        std::erase(members, member);
        memberCount = int(members.size());
    }
}
Ptr<QV_User> QV_Clan::GetMember(const std::string& userName) const {
    if (userName.empty()) return nullptr;
    auto found =
        std::find_if(members.begin(), members.end(), [&](auto& member) { return member->IsMatched(userName); });
    return found == members.end() ? nullptr : *found;
}
int QV_Clan::GetCount(::ClanRole role) const {
    return int(std::count_if(members.begin(), members.end(), [&](auto& member) { return member->clanRole == role; }));
}

// ---- Attributes ----

std::string QV_Clan::GetCustomAttrib(const std::string& name) const {
    const std::string* value = customAttributes_.Find(name);
    return value ? *value : "";
}

void QV_Clan::UpdateCustomAttributes(const TextMap& attributes, const std::string& tag) {
    Json custom = Json::Object();
    for (auto& [key, value] : attributes)
        if (!IsStandard(key)) custom.Set(CustomKey(key), value);
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (!custom.Size() || !service || !service->player) return;
    Get_OBClan()->UpdateAttributes(service->player->GetOBUser(), Json::Object({{"attributes", custom}}), false, tag);
}
void QV_Clan::DeleteCustomAttributes(const std::vector<std::string>& names, const std::string& tag) {
    std::vector<std::string> custom;
    for (const std::string& key : names)
        if (!IsStandard(key)) custom.push_back(CustomKey(key));
    auto* service = QV_AsyncMultiplayer::Instance.Get();
    if (custom.empty() || !service || !service->player) return;
    Get_OBClan()->DeleteAttrs(service->player->GetOBUser(), custom, tag);
}

Json QV_Clan::PopulateClanAttribs(const TextMap& attributes) {
    Json known = Json::Object(), rest = Json::Object();
    for (auto& [key, value] : attributes)
        if (key != "attributes") (IsStandard(key) ? known : rest).Set(key, value);
    if (rest.Size()) known.Set("attributes", rest);
    return known;
}

// ---- Locks ----

bool QV_Clan::IsLockedByYou(const std::string& key) const { return locks->IsLockedByYou(key); }
Ptr<QV_ClanLock> QV_Clan::GetLock(const std::string& key) const { return locks->GetLock(key); }
