// Alliances: founding and finding them, who is in one, and what its leaders may do.
#include <algorithm>

#include "engine/base/Text.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/Clans.h"
#include "online/backend/WireText.h"

namespace localservice {
namespace {

Refusal Denied() { return {-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"}; }
Refusal NotValid(const char* attribute) {
    return {-150006, "E_GROUP_ATTR_VALIDATION_FAILED", std::string(attribute) + " can't be used",
            Json::Object({{"attr", attribute}})};
}

std::string UserIn(const State& state, const Call& call, const std::string& prefix = "") {
    std::string number = state.FindAccount(call.Field(prefix + "mode"), call.Field(prefix + "id"));
    if (number.empty()) throw Refusal{-110001, "E_NO_PROFILE", "there is no such profile"};
    return number;
}
// A member of lower rank than who acts on him.
std::string Subordinate(const State& state, const Clan& clan, const Call& call, const std::string& caller) {
    std::string member = UserIn(state, call, "user:");
    std::vector<std::string> order = ClanRoleNames();
    auto rank = [&](const std::string& number) { return std::find(order.begin(), order.end(), clan.Role(number)); };
    if (clan.Role(member).empty()) throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is no member"};
    if (rank(member) <= rank(caller)) throw Denied();
    return member;
}

// ---- Founding, changing ----

bool IsTaken(State& state, const std::string& id, const std::string& field, const std::string& value) {
    for (const std::string& other : Clan::All(state)) {
        const Json& record = *state.store.Find("clan/" + other);
        const Json& known = field == "tag" ? record["attributes"]["tag"] : record[field];
        if (other != id && !value.empty() && engine::EqualsIgnoreCase(known.Text(), value)) return true;
    }
    return false;
}

void CheckText(const Json& record, const char* name, std::size_t least, std::size_t most) {
    std::string text = Trim(record[name].Text());
    if (text.size() < least || text.size() > most) throw NotValid(name);
}

// Takes what the fields say into the record, and checks the whole.
void TakeFields(State& state, const std::string& id, const Call& call, Json& record) {
    for (const char* name : {"name", "description", "image_url", "membership"})
        if (call.Find(name)) record.Set(name, Trim(call.Field(name)));
    for (const char* name : {"min_member_count", "max_member_count"})
        if (call.Find(name)) record.Set(name, call.Number(name, 0, 50));
    Json attributes = record["attributes"] && !call.Find("replace_attrs") ? record["attributes"] : Json::Object();
    if (call.Find("attributes")) {
        Json given = call.Object("attributes");
        for (auto& [name, value] : given.Members()) attributes.Set(name, value);
    }
    record.Set("attributes", attributes);
    CheckText(record, "name", 3, 60);
    CheckText(record, "description", 0, 600);
    std::string membership = record["membership"].Text();
    if (membership != "open" && membership != "closed" && membership != "invite") throw NotValid("membership");
    if (attributes["tag"].Text().size() > 12) throw NotValid("tag");
    if (attributes.Print().size() > 100'000) throw NotValid("attributes");
    if (IsTaken(state, id, "name", record["name"].Text()))
        throw Refusal{-150003, "E_GROUP_NAME_EXISTS", "the name is taken"};
    if (IsTaken(state, id, "tag", attributes["tag"].Text())) throw NotValid("tag");
}

Json NewClan(State& state, const Call& call) {
    std::string owner = state.Account(call);
    if (!AllianceOf(state, owner).empty())
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is a member of an alliance"};
    Json record = Json::Object({{"membership", "open"}, {"min_member_count", 1}, {"max_member_count", 30}});
    TakeFields(state, "", call, record);
    return Json::Object({{"clan", Clan::Found(state, owner, record).Describe(owner)}});
}

// Names, ways to join and the like are for leaders; what features note is for every member.
Json ChangeClan(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string member = UserIn(state, call);
    Json before = clan.record;
    TakeFields(state, clan.id, call, clan.record);
    if (clan.Role(member).empty()) throw Denied();
    auto leaders = [](Json record) {
        Json attributes = record["attributes"];
        std::erase_if(attributes.ChangeMembers(), [](auto& entry) {
            return entry.first.starts_with("_custom_") || entry.first == "existingEventsData" ||
                   entry.first == "extras";
        });
        record.Set("attributes", attributes);
        return record;
    };
    bool byLeader = !(leaders(before) == leaders(clan.record));
    if (byLeader && !clan.May(member, "update_attribs")) throw Denied();
    clan.Keep();
    if (byLeader) clan.Report("CLAN_INFO_UPDATED", member, Json::Object());
    return Json::Object({{"clan", clan.Describe(member)}});
}

Json DeleteClanAttributes(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string member = UserIn(state, call);
    Json attributes = clan.record["attributes"];
    for (const std::string& name : call.All("attrib")) {
        bool may = name.starts_with("_custom_") ? !clan.Role(member).empty() : clan.May(member, "update_attribs");
        if (!may) throw Denied();
        attributes.Remove(name);
    }
    clan.record.Set("attributes", attributes);
    clan.Keep();
    return Ok();
}

Json DeleteClan(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    if (!clan.May(UserIn(state, call), "dissolve_group")) throw Denied();
    clan.Dissolve();
    return Ok();
}

// ---- Finding ----

Json SearchClans(State& state, const Call& call) {
    std::vector<std::string> queries = call.All("query");
    std::size_t skip = std::size_t(call.Number("start", 0, 1 << 30)), total = 0;
    std::size_t limit = std::size_t(call.Number("limit", 20, 100));
    Json found = Json::List();
    for (const std::string& id : Clan::All(state)) {
        LiveOn(state, id);
        Json clan = Clan::Find(state, id).Describe();
        auto valueOf = [&](const std::string& name) -> const Json& {  // "name", "attributes.tag", "member_count", ...
            return name.starts_with("attributes.") ? clan["attributes"][name.substr(11)] : clan[name];
        };
        if (!std::ranges::all_of(queries, [&](auto& query) { return Matches(query, valueOf); })) continue;
        if (total++ >= skip && found.Size() < limit) found.Add(std::move(clan));
    }
    return Json::Object({{"clans", found}, {"total_count", total}});
}
Json ClanDetails(State& state, const Call& call) {
    return Json::Object({{"clan", Clan::Find(state, call.parts[0]).Describe()}});
}
// A player's game tells what he has done for his alliance. For its own players the service reckons it from their days
// there, at most a season's.
void TellLoyalty(const State& state, const std::string& number, std::int64_t since, Json& member) {
    constexpr double Day = 86400, Season = 28;
    double days = std::min(double(state.now() - since) / Day, Season);
    auto loyalty = std::int64_t(days * ChanceOf(number).Range(2.0f, 40.0f));
    Json attributes = member["attribs"];
    attributes.Set("extras", attributes["extras"].Text() + fmt::format("```0``0`0`{0}`{0}`", loyalty));
    member.Set("attribs", attributes);
}

Json ListMembers(State& state, const Call& call) {
    LiveOn(state, call.parts[0]);
    Clan clan = Clan::Find(state, call.parts[0]);
    Json members = Json::List();
    for (auto& [number, entry] : clan.Members().Members()) {
        Json member = state.Profile(number);
        if (member["is_bot"].Bool()) TellLoyalty(state, number, entry["since"].Long(), member);
        member.Set("role", entry["role"]), member.Set("is_owner", entry["role"].Text() == "owner");
        members.Add(std::move(member));
    }
    return Json::Object({{"members", members}});
}

// ---- Coming ----

// An invitation opens every door; else an open alliance takes everybody in, a closed one hears of who asks.
Json JoinClan(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string user = state.Account(call, 1), role = "member";
    if (AllianceOf(state, user) == clan.id) return Json::Object({{"existing_member", true}});
    std::string invite = "claninvite/" + user + "/" + GuidDigits(call.Field("invite_id"));
    if (call.Find("invite_id")) {
        Json known = state.store.Get(invite);
        if (known["clan"].Text() != clan.id || known["expires"].Long() <= state.now())
            throw Refusal{-150008, "E_GROUP_CLAN_INVITE_EXPIRED", "the invitation is over"};
        clan.TakeIn(user, known["role"].Text(role), known["by"].Text());
        state.store.Remove(invite);
        return Json::Object({{"existing_member", false}});
    }
    std::string membership = clan.record["membership"].Text();
    if (membership == "invite") throw Denied();
    if (membership == "open") return clan.TakeIn(user, role, user), Json::Object({{"existing_member", false}});
    if (!AllianceOf(state, user).empty())
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is a member of an alliance"};
    if (clan.IsFull()) throw Refusal{-130003, "E_GROUP_MEMBERSHIP_FULL", "the alliance is full"};
    if (const Json* pending = state.store.Find("clanasked/" + user + "/" + clan.id);
        pending && state.store.Get("clanrequest/" + clan.id + "/" + pending->Text())["expires"].Long() > state.now())
        throw Refusal{-150007, "E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING", "asked already"};
    return Json::Object({{"membership_request_id", AskToJoin(state, clan.id, user)}, {"existing_member", false}});
}

Json ListRequests(State& state, const Call& call) {
    LiveOn(state, call.parts[0]);
    Clan clan = Clan::Find(state, call.parts[0]);
    if (!clan.May(UserIn(state, call), "invite")) throw Denied();
    Json requests = Json::List();
    std::string folder = "clanrequest/" + clan.id + "/";
    for (auto& [key, request] : state.store.Below(folder))
        if ((*request)["expires"].Long() > state.now() && AllianceOf(state, (*request)["user"].Text()).empty())
            requests.Add(Json::Object({{"request_id", key.substr(folder.size())},
                                       {"user", state.Profile((*request)["user"].Text())},
                                       {"expiry_time", state.Date((*request)["expires"].Long())}}));
    return Json::Object({{"membership_requests", requests}});
}

Json AnswerRequests(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string leader = UserIn(state, call), role = call.Field("role", "member");
    if (!clan.May(leader, "invite")) throw Denied();
    if (role != "member" && role != "rookie") throw Denied();
    Json failed = Json::List(), answers = call.Object("requests");
    for (const Json& answer : answers.Items())
        for (const Json& id : answer["request_ids"].Items())
            if (!AnswerRequest(state, clan.id, GuidDigits(id.Text()), answer["accept"].Bool(), role, leader))
                failed.Add(Json::Object({{"request_id", id}}));
    return Json::Object({{"failed_requests", failed}});
}

Json SendInvites(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string leader = UserIn(state, call);
    if (!clan.May(leader, "invite")) throw Denied();
    Json users = call.Object("users");
    if (users.Size() > 50) throw Refusal{-40, "E_BAD_FIELD", "too many at once"};
    for (const Json& user : users.Items()) {
        std::string number = state.FindAccount(user["mode"].Text(), user["id"].Text());
        if (!number.empty() && AllianceOf(state, number) != clan.id) Invite(state, clan.id, number, leader);
    }
    return Ok();
}
Json ListInvites(State& state, const Call& call) {
    std::string folder = "claninvite/" + state.Account(call) + "/";
    Json invites = Json::List();
    for (auto& [key, invite] : state.store.Below(folder))
        if (state.store.Find("clan/" + (*invite)["clan"].Text()) && (*invite)["expires"].Long() > state.now())
            invites.Add(DescribeInvite(state, key.substr(folder.size()), *invite));
    return Json::Object({{"clan_invites", invites}});
}

// ---- Going, rising ----

Json Leave(State& state, const Call& call) {
    std::string user = state.Account(call, 1);
    Clan::Find(state, call.parts[0]).Part(user, user, "left");
    return Ok();
}
Json Remove(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string leader = state.Account(call, 1);
    if (!clan.May(leader, "kick")) throw Denied();
    std::string member = Subordinate(state, clan, call, leader);
    clan.Part(member, leader, "removed");
    Json initiator = Json::Object({{"id", state.Record(leader)["attribs"]["username"]}});
    state.Notify(member, Json::Object({{"msg", "clan_member_removed"},
                                       {"custom", Json::Object({{"timestamp", state.now()},
                                                                {"clan_id", clan.id},
                                                                {"clan_name", clan.record["name"]},
                                                                {"initiator", initiator}})}}));
    return Ok();
}
Json ChangeRole(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string leader = state.Account(call, 1), role = call.Field("target_role");
    if (!clan.May(leader, "promote")) throw Denied();
    std::string member = Subordinate(state, clan, call, leader);
    ClanRoleDetails(role);
    if (role == "owner" || (role == "co_leader" && clan.Role(leader) != "owner")) throw Denied();
    if (role == "co_leader" && clan.Count(role) >= MostCoLeaders)
        throw Refusal{-130003, "E_GROUP_MEMBERSHIP_FULL", "there are enough of that role"};
    if (role != clan.Role(member)) clan.SetRole(member, role, leader);
    return Ok();
}
Json TransferOwnership(State& state, const Call& call) {
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string owner = state.Account(call, 1), role = call.Field("new_role", "member");
    if (clan.Role(owner) != "owner" || role == "owner") throw Denied();
    ClanRoleDetails(role);
    std::string next = Subordinate(state, clan, call, owner);
    if (role == "co_leader" && clan.Role(next) != role && clan.Count(role) >= MostCoLeaders) role = "member";
    clan.HandOver(next, role, owner);
    return Json::Object({{"clan", clan.Describe(owner)}});
}

// The client asks for this when its records contradict each other. Here they are one document.
Json ResetMembership(State& state, const Call& call) {
    std::string user = UserIn(state, call);
    if (std::string id = AllianceOf(state, user); !id.empty()) Clan::Find(state, id).Part(user, user, "reset");
    return Ok();
}

// ---- Activities ----

Json ListActivities(State& state, const Call& call) {
    LiveOn(state, call.parts[0]);
    return Json::Object({{"activities", Clan::Find(state, call.parts[0])
                                            .Activities(call.Number("since", 0, INT64_MAX),
                                                        std::size_t(call.Number("start", 0, 1 << 30)),
                                                        std::size_t(call.Number("limit", 50, 100)))}});
}
// What the service reports of itself nobody else can.
Json PostActivity(State& state, const Call& call) {
    static constexpr std::string_view ofMembers[] = {"CLAN_MSG",       "CLAN_CUSTOM_MSG",    "CLAN_EVENT_START",
                                                     "CLAN_EVENT_END", "CLAN_MATCH_SUMMARY", "CLAN_REWARD_SUMMARY"};
    Clan clan = Clan::Find(state, call.parts[0]);
    std::string member = UserIn(state, call), type = call.Field("type");
    if (clan.Role(member).empty() || std::ranges::find(ofMembers, type) == std::end(ofMembers)) throw Denied();
    Json extra = call.Find("extra_data") ? call.Object("extra_data") : Json::Object();
    if (extra.Print().size() > 20'000) throw Refusal{-40, "E_BAD_FIELD", "too much"};
    clan.Report(type, member, extra);
    return Ok();
}

}  // namespace

const std::vector<Route>& ClanRoutes() {
    static const std::vector<Route> routes{
        {"POST", "groups/clan/search", SearchClans},
        {"POST", "groups/clan/force_reset_membership", ResetMembership},
        {"GET", "groups/clan/*", ClanDetails},
        {"POST", "groups/clan/user/*/*/new", NewClan},
        {"GET", "groups/clan/user/*/*/invites", ListInvites},
        {"POST", "groups/clan/*", ChangeClan},
        {"POST", "groups/clan/*/attribs/delete", DeleteClanAttributes},
        {"POST", "groups/clan/*/delete", DeleteClan},
        {"POST", "groups/clan/*/user/*/*/join", JoinClan},
        {"POST", "groups/clan/*/user/*/*/leave", Leave},
        {"POST", "groups/clan/*/user/*/*/remove", Remove},
        {"POST", "groups/clan/*/*/*/promote", ChangeRole},
        {"POST", "groups/clan/*/*/*/demote", ChangeRole},
        {"POST", "groups/clan/*/*/*/ownership/transfer", TransferOwnership},
        {"GET", "groups/clan/*/members", ListMembers},
        {"GET", "groups/clan/*/membership/requests", ListRequests},
        {"POST", "groups/clan/*/membership/requests", AnswerRequests},
        {"POST", "groups/clan/*/invites", SendInvites},
        {"GET", "groups/clan/*/activities", ListActivities},
        {"POST", "groups/clan/*/activities", PostActivity},
    };
    return routes;
}

}  // namespace localservice
