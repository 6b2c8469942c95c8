#include "localservice/Clans.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "alliance/AllianceMessage.h"
#include "engine/base/Dates.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanMerits.h"
#include "localservice/ClanPoints.h"
#include "localservice/PlayerPages.h"
#include "online/backend/WireText.h"

namespace localservice {
namespace {

const std::vector<std::pair<std::string, std::vector<std::string>>>& Roles() {
    static const std::vector<std::pair<std::string, std::vector<std::string>>> roles{
        {"owner",
         {"update_attribs", "invite", "inventory_credit", "inventory_debit", "dissolve_group", "initiate_event",
          "update_group_message", "demote", "promote", "kick", "donate", "ask_donate"}},
        {"co_leader",
         {"update_attribs", "invite", "inventory_credit", "inventory_debit", "initiate_event", "update_group_message",
          "demote", "promote", "kick", "donate", "ask_donate"}},
        {"member", {"inventory_credit", "donate", "ask_donate"}},
        {"rookie", {"donate"}}};
    return roles;
}

}  // namespace

Json ClanRoleDetails(const std::string& name) {
    for (auto& [role, perms] : Roles())
        if (role == name)
            return Json::Object({{"name", role},
                                 {"description", role},
                                 {"perms", Json::List({perms.begin(), perms.end()})},
                                 {"conditions", Json::Object()}});
    throw Refusal{-150004, "E_GROUP_ROLE_INVALID", "\"" + name + "\" is no role"};
}
std::vector<std::string> ClanRoleNames() {
    std::vector<std::string> names;
    for (auto& [role, perms] : Roles()) names.push_back(role);
    return names;
}

Clan::Clan(State& state, std::string id, Json told) : id(std::move(id)), record(std::move(told)), state_(state) {
    std::string tag = record["attributes"]["tag"].Text(), capitals = ToUpper(tag);
    if (tag == capitals) return;
    Json attributes = record["attributes"];
    attributes.Set("tag", capitals);
    record.Set("attributes", attributes);
}

Clan Clan::Find(State& state, const std::string& id) {
    std::string digits = GuidDigits(id);
    const Json* record = digits.empty() ? nullptr : state.store.Find("clan/" + digits);
    if (!record) throw Refusal{-150001, "E_GROUP_NOT_FOUND", "there is no such alliance"};
    return Clan(state, digits, *record);
}

Clan Clan::Found(State& state, const std::string& owner, Json record) {
    record.Set("created", record["created"].Long(state.now()));
    record.Set("members", Json::Object({{owner, Json::Object({{"role", "owner"}, {"since", record["created"]}})}}));
    Clan clan(state, record["id"].Text(NewGuidDigits()), std::move(record));
    clan.record.Remove("id");
    clan.Keep();
    state.store.Put("member/" + owner, clan.id);
    return clan;
}

std::string AllianceOf(const State& state, const std::string& number) {
    return state.store.Get("member/" + number).Text();
}
std::vector<std::string> Clan::All(const State& state) {
    std::vector<std::string> ids;
    for (auto& [key, record] : state.store.Below("clan/")) ids.push_back(key.substr(5));
    return ids;
}

std::vector<std::string> BotsIn(const State& state, const std::string& clan, std::int64_t time) {
    std::vector<std::string> bots;
    const Json* record = state.store.Find("clan/" + clan);
    if (!record) return bots;
    for (auto& [number, member] : (*record)["members"].Members())
        if (member["since"].Long() <= time && state.IsBot(number)) bots.push_back(number);
    return bots;
}

std::string Clan::Owner() const {
    for (auto& [number, member] : Members().Members())
        if (member["role"].Text() == "owner") return number;
    return "";
}
int Clan::Count(std::string_view role) const {
    auto& members = Members().Members();
    return int(std::count_if(members.begin(), members.end(), [&](auto& m) { return m.second["role"].Text() == role; }));
}
bool Clan::May(const std::string& number, std::string_view perm) const {
    std::string role = Role(number);
    if (role.empty()) return false;
    const Json perms = ClanRoleDetails(role)["perms"];
    return std::any_of(perms.Items().begin(), perms.Items().end(), [&](auto& has) { return has.Text() == perm; });
}

Json Clan::Named(const std::string& number) const { return Json::Object({{"id", state_.Record(number).UserName()}}); }

void Clan::UpdateStrength() {
    double strength = 0;
    for (auto& [number, member] : Members().Members())
        strength += std::max(state_.Record(number).profile_scores["hp"].Double(), 0.0);
    Json scores = record["scores"];
    scores.Set("hp", std::trunc(strength));
    record.Set("scores", scores);
}
double Clan::Prestige() const {
    BestRobots all;
    for (auto& [number, member] : Members().Members()) {
        const BestRobots best(state_.Record(number));
        all.strength += best.strength, all.count += best.count;
    }
    return std::trunc(all.Average());
}
void BeginEvents(State& state, const std::string& clan) {
    if (!state.store.Find(EventsUntil + clan)) state.store.Put(EventsUntil + clan, state.now());
}
void UpdateAllianceStrength(State& state, const std::string& number) {
    std::string own = AllianceOf(state, number);
    if (own.empty()) return;
    Clan clan = Clan::Find(state, own);
    clan.UpdateStrength(), clan.Keep();
}
void Clan::SetMembers(const Json& members) {
    record.Set("members", members);
    UpdateStrength();
}

static std::string RemovedKey(const std::string& clan, const std::string& number) {
    return "clanremoved/" + clan + "/" + number;
}
bool Clan::HasRemoved(const std::string& number) const {
    constexpr std::int64_t Lasts = 14 * 86400;
    const Json* removed = state_.store.Find(RemovedKey(id, number));
    return removed && removed->Long() + Lasts > state_.now();
}

void Clan::TakeIn(const std::string& number, const std::string& role, const std::string& by) {
    if (!AllianceOf(state_, number).empty())
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is a member of an alliance"};
    if (IsFull()) throw Refusal{-130003, "E_GROUP_MEMBERSHIP_FULL", "the alliance is full"};
    Json members = Members();
    members.Set(number, Json::Object({{"role", role}, {"since", Now()}}));
    SetMembers(members);
    Keep();
    state_.store.Put("member/" + number, id);
    state_.store.Remove(RemovedKey(id, number));
    NoteTrail(number, "joined");
    const std::string asked = "clanasked/" + number + "/";
    // Other alliances needn't answer this player's join requests any more.
    for (auto& [key, request] : state_.store.Below(asked)) {
        state_.store.Remove("clanrequest/" + key.substr(asked.size()) + "/" + request->Text());
        state_.store.Remove(key);
    }
    for (auto& [key, invite] : state_.store.Below("claninvite/" + number + "/"))
        if ((*invite)["clan"].Text() == id) state_.store.Remove(key);
    Json extra = Json::Object({{"role", role}, {"clan_name", record["name"]}});
    if (by != number) extra.Set("initiator", Named(by)), extra.Set("initiator_role", Role(by));
    Report("CLAN_JOINED", number, extra);
}

void Clan::NoteTrail(const std::string& number, const char* event) {
    constexpr std::size_t Kept = 40;
    if (state_.IsBot(number)) return;
    Json trail = Trail(state_, number);
    trail.Add(Json::Object({{"group_type", "clan"},
                            {"group_id", id},
                            {"evt", event},
                            {"evt_time", state_.Date(Now())},
                            {"evt_data", Json::Object({{"clan_name", record["name"]}})}}));
    if (trail.Size() > Kept) trail.ChangeItems().erase(trail.ChangeItems().begin());
    state_.store.Put("clantrail/" + number, trail);
}
Json Clan::Trail(const State& state, const std::string& number) {
    Json trail = state.store.Get("clantrail/" + number);
    return trail ? trail : Json::List();
}

std::string AllianceIn(const State& state, std::int64_t eventEnd, const std::string& number) {
    const Json trail = Clan::Trail(state, number);
    for (const Json& step : trail.Items()) {
        auto time = DateTime::Parse(step["evt_time"].Text());
        if (!time || time->UnixSeconds() <= eventEnd) continue;
        const std::string left = step["evt"].Text() == "left" ? step["group_id"].Text() : "";
        if (state.store.Find("clan/" + left)) return left;
        break;
    }
    return AllianceOf(state, number);
}

void Clan::Part(const std::string& number, const std::string& by, const char* reason) {
    std::string role = Role(number);
    if (role.empty()) throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is no member of this alliance"};
    {
        const Moment then(state_, Now());
        ClanMerits::Remember(state_, id, number);
    }
    KeepPointsOfLeaver(state_, id, number, Members()[number], Now());
    Json extra = Json::Object({{"prev_role", role}, {"reason", reason}, {"clan_name", record["name"]}});
    if (by != number) extra.Set("initiator", Named(by)), extra.Set("initiator_role", Role(by));
    Json members = Members();
    members.Remove(number);
    SetMembers(members);
    state_.store.Remove("member/" + number);
    if (by != number) state_.store.Put(RemovedKey(id, number), Now());
    NoteTrail(number, "left");
    for (auto& [path, lock] : state_.store.Below("clanlock/" + id + "/"))
        if ((*lock)["holder"].Text() == number) state_.store.Remove(path);
    for (auto& [path, wish] : state_.store.Below("clangift/" + id + "/"))
        if ((*wish)["user"].Text() == number) state_.store.Remove(path);
    if (!members.Size()) return Dissolve();
    Keep();
    Report(by == number ? "CLAN_LEFT" : "CLAN_MEMBER_REMOVED", number, extra);
    if (role != "owner") return;
    std::string heir;  // the member with the highest role; of several, the one who joined first
    for (const std::string& next : ClanRoleNames())
        for (auto& [other, member] : members.Members())
            if (member["role"].Text() == next &&
                (heir.empty() || (Role(heir) == next && member["since"].Long() < members[heir]["since"].Long())))
                heir = other;
    HandOver(heir, "", number);
}

void Clan::SetRole(const std::string& number, const std::string& role, const std::string& by) {
    std::string before = Role(number);
    Json members = Members(), member = members[number];
    member.Set("role", role);
    members.Set(number, member);
    record.Set("members", members);
    Keep();
    std::vector<std::string> order = ClanRoleNames();
    bool up = std::find(order.begin(), order.end(), role) < std::find(order.begin(), order.end(), before);
    Report(up ? "CLAN_MEMBER_PROMOTED" : "CLAN_MEMBER_DEMOTED", by,
           Json::Object(
               {{"cur_role", before}, {"new_role", role}, {"actor", Named(by)}, {"target_member", Named(number)}}));
}

void Clan::HandOver(const std::string& newOwner, const std::string& oldOwnersRole, const std::string& by) {
    Json members = Members();
    auto give = [&](const std::string& number, const std::string& role) {
        Json member = members[number];
        member.Set("role", role);
        if (role == "owner") member.Set("leads", Now());  // since when the member is the leader
        members.Set(number, member);
    };
    if (!oldOwnersRole.empty()) give(by, oldOwnersRole);
    give(newOwner, "owner");
    record.Set("members", members);
    Keep();
    Report("CLAN_OWNERSHIP_TRANSFER", by,
           Json::Object({{"new_owner", Named(newOwner)},
                         {"cur_owner", Named(by)},
                         {"new_role", oldOwnersRole},
                         {"forced", oldOwnersRole.empty() ? "true" : "false"}}));
}

void Clan::Dissolve() {
    const Json members = Members();
    for (auto& [number, member] : members.Members()) {
        state_.store.Remove("member/" + number);
        state_.Notify(number,
                      Json::Object({{"msg", "clan_dissolved"}, {"custom", Json::Object({{"clan", Describe()}})}}));
    }
    for (const char* kind : {"clanrequest/", "clandata/", "clanlock/", "clanfeed/", "clanbook/", "clangift/",
                             "clanstore/", "clanremoved/", "remark/", "said/"})
        for (auto& [key, document] : state_.store.Below(kind + id + "/")) state_.store.Remove(key);
    state_.store.Remove("clan/" + id);
}

Json Clan::Describe(const std::string& viewer) const {
    Json described = Json::Object({{"id", id}, {"npc", false}, {"deleted", false}});
    for (const char* name : {"name", "description", "image_url", "membership", "min_member_count", "max_member_count"})
        if (record.Has(name)) described.Set(name, record[name]);
    described.Set("creation_time", state_.Date(record["created"].Long()));
    described.Set("attributes", record["attributes"] ? record["attributes"] : Json::Object());
    described.Set("profile_scores", record["scores"] ? record["scores"] : Json::Object());
    described.Set("member_count", Members().Size());
    described.Set("admin_count", Count("owner") + Count("co_leader"));
    if (std::string owner = Owner(); !owner.empty())
        described.Set("owner", Json::Object({{"attribs", state_.Shown(owner)}, {"is_bot", state_.IsBot(owner)}}));
    if (std::string role = Role(viewer); !role.empty()) {
        described.Set("role", ClanRoleDetails(role));
        // Only members see what the alliance owns.
        if (record["wallet"] && state_.IsCaller(viewer))
            described.Set("wallet", Json::Object({{"currencies", record["wallet"]}}));
    }
    return described;
}

// Removes the oldest news if there are too many. If a member has told more than `MostOfOne`, the oldest of these goes
// instead, so that nobody can push out the news of others. All players who aren't members count as one, because a cheat
// can let any number of them come and go.
void Clan::LimitNews(const std::string& creator) {
    constexpr std::size_t Most = 300, MostOfOne = 50, MostVisits = 6;
    const auto news = state_.store.Below("clanfeed/" + id + "/");
    std::vector<std::string> visits;  // when the new entry's creator came and went
    std::map<std::string, std::vector<std::string>> ofEach;
    for (auto& [key, stored] : news) {
        const std::string teller = (*stored)["creator"].Text(), type = (*stored)["type"].Text();
        ofEach[Members().Has(teller) ? teller : ""].push_back(key);
        const bool isVisit = type == "CLAN_JOINED" || type == "CLAN_LEFT" || type == "CLAN_MEMBER_REMOVED";
        if (isVisit && teller == creator) visits.push_back(key);
    }
    if (visits.size() > MostVisits) return state_.store.Remove(visits.front());
    if (news.size() <= Most) return;
    auto& longest = std::ranges::max_element(ofEach, {}, [](auto& one) { return one.second.size(); })->second;
    state_.store.Remove(longest.size() > MostOfOne ? longest.front() : std::string(news.front().first));
}

void Clan::Report(const std::string& type, const std::string& creator, Json extra) {
    if (!state_.store.Find("clan/" + id)) return;
    std::int64_t count = record["reports"].Long() + 1;
    record.Set("reports", count);
    Keep();
    state_.store.Put(fmt::format("clanfeed/{}/{:012}", id, count), Json::Object({{"id", NewGuidDigits()},
                                                                                 {"type", type},
                                                                                 {"creator", creator},
                                                                                 {"extra", extra},
                                                                                 {"time", Now()},
                                                                                 {"told", state_.now()}}));
    LimitNews(creator);
    Remark(state_, id, {type, creator, extra, Now()});
}

void Clan::Tell(const std::string& creator, const AllianceMessage& message) {
    Report("CLAN_CUSTOM_MSG", creator, Json::Object({{"tag", message.Tag()}, {"customData", message.Text()}}));
}

void Clan::Share(const std::string& key, const std::string& text) {
    if (!record["saved"].Bool()) record.Set("saved", true), Keep();
    state_.store.Put("clandata/" + id + "/" + key, Json::Object({{"value", text}, {"time", state_.now()}}));
}

// Returns the news since `since`, the latest first. Includes older news if the service has only simulated them since
// then.
Json Clan::Activities(std::int64_t since, std::size_t skip, std::size_t limit) const {
    auto stored = state_.store.Below("clanfeed/" + id + "/");
    StableSort(stored, [](auto& a, auto& b) { return (*a.second)["time"].Long() < (*b.second)["time"].Long(); });
    Json activities = Json::List();
    for (auto at = stored.rbegin(); at != stored.rend() && activities.Size() < limit; ++at) {
        const Json& report = *at->second;
        if (report["time"].Long() < since && report["told"].Long() <= since) continue;
        if (skip && skip--) continue;
        activities.Add(Json::Object({{"activity_id", report["id"]},
                                     {"activity_type", report["type"]},
                                     {"source", "clan"},
                                     {"extra_data", report["extra"]},
                                     {"creator", state_.Profile(report["creator"].Text())},
                                     {"creation_time", state_.Date(report["time"].Long())}}));
    }
    return activities;
}

}  // namespace localservice
