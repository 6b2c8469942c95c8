#include <algorithm>

#include "alliance/AllianceMessage.h"
#include "engine/base/Text.h"
#include "localservice/Answers.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanEvents.h"
#include "localservice/ClanLife.h"
#include "localservice/ClanMerits.h"
#include "localservice/ClanWars.h"
#include "localservice/Clans.h"
#include "localservice/Names.h"
#include "localservice/SharedRecords.h"
#include "online/backend/WireText.h"
#include "online/clan/ClanActivityCalls.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/frontend/RegexCheck.h"

namespace localservice {
namespace {

Refusal Denied() { return {-150005, "E_GROUP_CLAN_PERMISSION_DENIED", "the role does not allow it"}; }
Refusal NotValid(const char* attribute) {
    return {-150006, "E_GROUP_ATTR_VALIDATION_FAILED", std::string(attribute) + " can't be used",
            Json::Object({{"attr", attribute}})};
}

// Refuses if the member's role isn't below the caller's.
std::string Subordinate(const State& state, const Clan& clan, const ClanMemberCall& call) {
    std::string member = state.Other(call.member);
    std::vector<std::string> order = ClanRoleNames();
    auto rank = [&](const std::string& number) { return std::find(order.begin(), order.end(), clan.Role(number)); };
    if (clan.Role(member).empty()) throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is no member"};
    if (rank(member) <= rank(state.Account(call.user))) throw Denied();
    return member;
}

bool IsTaken(State& state, const std::string& id, const std::string& field, const std::string& value) {
    for (const std::string& other : Clan::All(state)) {
        const Json& record = *state.store.Find("clan/" + other);
        const Json& known = field == "tag" ? record["attributes"]["tag"] : record[field];
        if (other != id && !value.empty() && SeenName(known.Text()).LooksLike(SeenName(value))) return true;
    }
    return false;
}

void CheckText(const Json& record, const char* name, std::size_t least, std::size_t most) {
    std::string text = Trim(record[name].Text());
    if (text.size() < least || text.size() > most) throw NotValid(name);
}

void MustBeTyped(const AsyncSetting& rule, const char* name, const std::string* text) {
    if (text && !text->empty() && rule.PatternValidate(*text) != *text) throw NotValid(name);
}

constexpr int MostMembers = 100;  // whatever the developers' rules say: the game can't list more

// Refuses a new name with letters of several alphabets, because it could look like another alliance's.
void MustBeReadable(const char* name, const std::string* text, const Json& before) {
    if (text && !text->empty() && *text != before.Text() && !SeenName(*text).IsReadable()) throw NotValid(name);
}

void TakeFields(State& state, const std::string& id, const TextMap& fields, const TextMap& given, Json& record) {
    const AsyncClanCreatsettings rules;
    MustBeTyped(rules.clanName, "name", fields.Find("name")), MustBeTyped(rules.clanTag, "tag", given.Find("tag"));
    MustBeReadable("name", fields.Find("name"), record["name"]);
    MustBeReadable("tag", given.Find("tag"), record["attributes"]["tag"]);
    for (const char* name : {"name", "description", "image_url", "membership"})
        if (const std::string* text = fields.Find(name)) record.Set(name, Trim(*text));
    for (const char* name : {"min_member_count", "max_member_count"})
        if (const std::string* count = fields.Find(name))
            record.Set(name, std::clamp(ParseInt(*count), 0, MostMembers));
    if (given.size() > 500) throw NotValid("attributes");
    Json attributes = record["attributes"] ? record["attributes"] : Json::Object();
    for (auto& [name, value] : given) attributes.Set(name, value);
    record.Set("attributes", attributes);
    CheckText(record, "name", 3, 60);
    CheckText(record, "description", 0, 600);
    CheckText(record, "image_url", 0, 600);
    std::string membership = record["membership"].Text();
    if (membership != "open" && membership != "closed" && membership != "invite") throw NotValid("membership");
    if (attributes["tag"].Text().size() > 12) throw NotValid("tag");
    if (attributes.Print().size() > 100'000) throw NotValid("attributes");
    if (IsTaken(state, id, "name", record["name"].Text()))
        throw Refusal{-150003, "E_GROUP_NAME_EXISTS", "the name is taken"};
    if (IsTaken(state, id, "tag", attributes["tag"].Text())) throw NotValid("tag");
}

Json FoundClan(State& state, const CreateClan& call) {
    std::string owner = state.Account(call.owner);
    if (!AllianceOf(state, owner).empty())
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is a member of an alliance"};
    Json record = Json::Object({{"membership", "open"}, {"min_member_count", 1}, {"max_member_count", 30}});
    TakeFields(state, "", call.fields, call.attributes, record);
    return Clan::Found(state, owner, record).Describe(owner);
}

void AnswerAll(State& state, const std::string& clan, bool accept, const std::string& by) {
    std::string folder = "clanrequest/" + clan + "/";
    for (auto& [key, request] : AsTheyCame(state, folder))
        AnswerRequest(state, clan, key.substr(folder.size()), accept, "member", by);
}

// Leaders may change the name, the way to join and the like. Other members may only change attributes in which their
// games store data.
Json ChangeClan(State& state, const UpdateClan& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string member = state.Account(call.user);
    Json before = clan.record;
    TakeFields(state, clan.id, call.fields, call.attributes, clan.record);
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
    const bool isLeader = clan.May(member, "update_attribs");
    if (byLeader && !isLeader) throw Denied();
    // Leaves room for the leaders' own changes.
    if (!isLeader && clan.record["attributes"].Print().size() > 50'000) throw NotValid("attributes");
    clan.Keep();
    if (byLeader) clan.Report("CLAN_INFO_UPDATED", member, Json::Object());
    if (std::string now = clan.record["membership"].Text(); now != "closed")
        AnswerAll(state, clan.id, now == "open", member);
    return Clan::Find(state, clan.id).Describe(member);
}

Done DropClanAttributes(State& state, const DeleteClanAttributes& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string member = state.Account(call.user);
    Json attributes = clan.record["attributes"];
    for (const std::string& name : call.attrib) {
        bool may = name.starts_with("_custom_") ? !clan.Role(member).empty() : clan.May(member, "update_attribs");
        if (!may) throw Denied();
        attributes.Remove(name);
    }
    clan.record.Set("attributes", attributes);
    clan.Keep();
    return {};
}

Done DissolveClan(State& state, const DeleteClan& call) {
    Clan clan = Clan::Find(state, call.clanId);
    if (!clan.May(state.Account(call.user), "dissolve_group")) throw Denied();
    clan.Dissolve();
    return {};
}

Json FindClans(State& state, const SearchClans& call) {
    if (call.query.size() > MostQueries) throw Refusal{-40, "E_BAD_FIELD", "too many queries"};
    Json found = Json::List();
    int total = 0;
    // Alliances led by players come first, because the answer may be too short for all.
    std::vector<std::string> ids = Clan::All(state);
    std::ranges::stable_partition(ids, [&](auto& id) { return !state.IsBot(Clan::Find(state, id).Owner()); });
    for (const std::string& id : ids) {
        const Json clan = Clan::Find(state, id).Describe();
        auto valueOf = [&](const std::string& name) -> const Json& {  // "name", "attributes.tag", "member_count", ...
            return name.starts_with("attributes.") ? clan["attributes"][name.substr(11)] : clan[name];
        };
        if (!std::ranges::all_of(call.query, [&](auto& query) { return Matches(query, valueOf); })) continue;
        if (total++ < call.start || int(found.Size()) >= std::min(call.limit, 100)) continue;
        CatchUp(state, id);  // only for alliances that are listed, because it takes a while
        found.Add(Clan::Find(state, id).Describe());
    }
    return Json::Object({{"clans", found}, {"total_count", total}});
}
Json DescribeClan(State& state, const GetClanInfo& call) {
    CatchUp(state, call.clanId);
    return Clan::Find(state, call.clanId).Describe();
}

Json ListMembers(State& state, const GetClanMembers& call) {
    CatchUp(state, call.clanId);
    Clan clan = Clan::Find(state, call.clanId);
    const ClanMerits merits(state, clan.id);
    Json members = Json::List();
    for (auto& [number, entry] : clan.Members().Members()) {
        Json member = state.Profile(number);
        merits.Tell(number, member);
        member.Set("role", entry["role"]), member.Set("is_owner", entry["role"].Text() == "owner");
        members.Add(std::move(member));
    }
    return members;
}

Json InviteFrom(const State& state, const std::string& clan, const std::string& user) {
    for (auto& [key, invite] : state.store.Below("claninvite/" + user + "/"))
        if ((*invite)["clan"].Text() == clan && (*invite)["expires"].Long() > state.now()) return *invite;
    return {};
}

JoinClan::Reply EnterClan(State& state, const JoinClan& call) {
    CatchUp(state, call.clanId);  // a member may have left, so that there is room
    Clan clan = Clan::Find(state, call.clanId);
    std::string user = state.Account(call.user), role = "member";
    if (AllianceOf(state, user) == clan.id) return {true};
    if (!call.invite_id.empty()) {
        std::string invite = "claninvite/" + user + "/" + GuidDigits(call.invite_id);
        Json known = state.store.Get(invite);
        if (known["clan"].Text() != clan.id || known["expires"].Long() <= state.now())
            throw Refusal{-150008, "E_GROUP_CLAN_INVITE_EXPIRED", "the invitation is over"};
        clan.TakeIn(user, known["role"].Text(role), known["by"].Text());
        return {false};
    }
    std::string membership = clan.record["membership"].Text();
    const bool wasRemoved = clan.HasRemoved(user);
    if (membership == "open" && !wasRemoved) return clan.TakeIn(user, role, user), JoinClan::Reply{false};
    if (Json invite = InviteFrom(state, clan.id, user))  // the player has an invitation that the call doesn't name
        return clan.TakeIn(user, invite["role"].Text(role), invite["by"].Text()), JoinClan::Reply{false};
    if (membership == "invite" || wasRemoved) throw Denied();
    if (!AllianceOf(state, user).empty())
        throw Refusal{-150002, "E_GROUP_CLAN_MEMBERSHIP_INVALID", "is a member of an alliance"};
    if (clan.IsFull()) throw Refusal{-130003, "E_GROUP_MEMBERSHIP_FULL", "the alliance is full"};
    if (const Json* pending = state.store.Find("clanasked/" + user + "/" + clan.id);
        pending && state.store.Get("clanrequest/" + clan.id + "/" + pending->Text())["expires"].Long() > state.now())
        throw Refusal{-150007, "E_GROUP_CLAN_MEMBERSHIP_REQUEST_PENDING", "asked already"};
    return {false, AskToJoin(state, clan.id, user)};
}

Json ListRequests(State& state, const GetClanJoinRequests& call) {
    CatchUp(state, call.clanId);
    Clan clan = Clan::Find(state, call.clanId);
    if (!clan.May(state.Account(call.user), "invite")) throw Denied();
    Json requests = Json::List();
    std::string folder = "clanrequest/" + clan.id + "/";
    for (auto& [key, request] : AsTheyCame(state, folder))
        if ((*request)["expires"].Long() > state.now() && AllianceOf(state, (*request)["user"].Text()).empty())
            requests.Add(Json::Object({{"request_id", key.substr(folder.size())},
                                       {"user", state.Profile((*request)["user"].Text())},
                                       {"expiry_time", state.Date((*request)["expires"].Long())}}));
    return requests;
}

RespondClanJoinRequests::Reply AnswerRequests(State& state, const RespondClanJoinRequests& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string leader = state.Account(call.user), role = call.role.empty() ? "member" : call.role;
    if (!clan.May(leader, "invite") || (role != "member" && role != "rookie")) throw Denied();
    constexpr std::size_t MostAtOnce = 1000;
    std::size_t count = 0;
    for (auto& answer : call.requests) count += answer.request_ids.size();
    if (count > MostAtOnce) throw Refusal{-40, "E_BAD_FIELD", "too many at once"};
    std::vector<RespondClanJoinRequests::Failed> failed;
    for (auto& answer : call.requests)
        for (const std::string& id : answer.request_ids)
            if (!AnswerRequest(state, clan.id, GuidDigits(id), answer.accept, role, leader)) failed.push_back({id});
    return {failed};
}

Done SendInvites(State& state, const SendClanInvites& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string leader = state.Account(call.user);
    if (!clan.May(leader, "invite")) throw Denied();
    if (call.users.size() > 50) throw Refusal{-40, "E_BAD_FIELD", "too many at once"};
    for (const UserId& user : call.users) {
        std::string number = state.FindOther(user);
        if (number.empty() || AllianceOf(state, number) == clan.id) continue;
        std::string asked = state.store.Get("clanasked/" + number + "/" + clan.id).Text();
        bool isIn = !asked.empty() && AnswerRequest(state, clan.id, asked, true, "member", leader);
        if (!isIn) Invite(state, clan.id, number, leader);
    }
    return {};
}
Json ListInvites(State& state, const GetPendingClanInvites& call) {
    std::string folder = "claninvite/" + state.Account(call.user) + "/";
    // A copy of the ids, because simulating the alliances may change the invitations.
    std::vector<std::string> inviting;
    for (auto& [key, invite] : state.store.Below(folder)) inviting.push_back((*invite)["clan"].Text());
    for (const std::string& clan : inviting)
        if (state.store.Find("clan/" + clan)) CatchUp(state, clan);
    Json invites = Json::List();
    for (auto& [key, invite] : AsTheyCame(state, folder))
        if (state.store.Find("clan/" + (*invite)["clan"].Text()) && (*invite)["expires"].Long() > state.now())
            invites.Add(DescribeInvite(state, key.substr(folder.size()), *invite));
    return invites;
}

Json NoticeOfLeaving(const State& state, const char* kind, const Clan& clan, const std::string& by) {
    return Json::Object(
        {{"msg", kind},
         {"custom", Json::Object({{"timestamp", state.now()},
                                  {"clan_id", clan.id},
                                  {"clan_name", clan.record["name"]},
                                  {"initiator", Json::Object({{"id", state.Record(by).UserName()}})}})}});
}

Done QuitClan(State& state, const LeaveClan& call) {
    std::string user = state.Account(call.user);
    Clan clan = Clan::Find(state, call.clanId);
    RemoveDefendersOf(state, clan, user), LeaveBattleGroups(state, clan, user);
    std::vector<std::string> told{user};  // the player gets the notice, too, for the player's other devices
    for (auto& [member, details] : clan.Members().Members())
        if (member != user && !state.IsBot(member)) told.push_back(member);
    clan.Part(user, user, "left");
    for (const std::string& one : told) state.Notify(one, NoticeOfLeaving(state, "clan_member_left", clan, user));
    return {};
}
Done ExpelMember(State& state, const RemoveClanMember& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string leader = state.Account(call.user);
    if (!clan.May(leader, "kick")) throw Denied();
    std::string member = Subordinate(state, clan, call);
    RemoveDefendersOf(state, clan, member), LeaveBattleGroups(state, clan, member);
    clan.Part(member, leader, "removed");
    state.Notify(member, NoticeOfLeaving(state, "clan_member_removed", clan, leader));
    return {};
}
Done ChangeRole(State& state, const ClanMemberCall& call, const std::string& role) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string leader = state.Account(call.user);
    if (!clan.May(leader, "promote")) throw Denied();
    std::string member = Subordinate(state, clan, call);
    ClanRoleDetails(role);
    if (role == "owner" || (role == "co_leader" && clan.Role(leader) != "owner")) throw Denied();
    if (role == "co_leader" && clan.Count(role) >= MostCoLeaders)
        throw Refusal{-130003, "E_GROUP_MEMBERSHIP_FULL", "there are enough of that role"};
    if (role != clan.Role(member)) clan.SetRole(member, role, leader);
    return {};
}
Done RaiseMember(State& state, const PromoteClanMember& call) { return ChangeRole(state, call, call.target_role); }
Done LowerMember(State& state, const DemoteClanMember& call) { return ChangeRole(state, call, call.target_role); }

Json TransferOwnership(State& state, const TransferClanOwnership& call) {
    Clan clan = Clan::Find(state, call.clanId);
    std::string owner = state.Account(call.user), role = call.new_role.empty() ? "member" : call.new_role;
    if (clan.Role(owner) != "owner" || role == "owner") throw Denied();
    ClanRoleDetails(role);
    std::string next = Subordinate(state, clan, call);
    if (role == "co_leader" && clan.Role(next) != role && clan.Count(role) >= MostCoLeaders) role = "member";
    clan.HandOver(next, role, owner);
    return clan.Describe(owner);
}

// The client asks for this if its data about the membership contradict each other.
Done ResetMembership(State& state, const ForceResetMembership& call) {
    std::string user = state.Account(call.user), id = AllianceOf(state, user);
    // The player may be in another alliance by now, and stays there.
    if (!id.empty() && id == GuidDigits(call.clan)) Clan::Find(state, id).Part(user, user, "reset");
    return {};
}

Json ListRoles(State&, const GetClanRoles&) {
    Json roles = Json::List();
    for (const std::string& name : ClanRoleNames()) roles.Add(ClanRoleDetails(name));
    return roles;
}

// Nothing to do: this service stores no numbers of members for each role.
Done CountRoles(State& state, const ResetClanRolesCounts& call) { return Clan::Find(state, call.clan), Done(); }

Json TrailOf(State& state, const GetClanTrail& call) {
    const Json trail = Clan::Trail(state, state.Account(call.about));
    Json page = Json::List();
    int skip = call.start;
    for (std::size_t i = trail.Size(); i-- > 0 && int(page.Size()) < call.limit;) {
        bool fits = (call.clan_id.empty() || trail[i]["group_id"].Text() == call.clan_id) &&
                    (call.evt.empty() || trail[i]["evt"].Text() == call.evt);
        if (fits && skip-- <= 0) page.Add(trail[i]);
    }
    return page;
}

Json ListActivities(State& state, const GetClanActivities& call) {
    // Simulates the alliance's fights up to now, so that all members read the same, whoever asks first.
    PlayEvents(state, call.clanId);
    return Clan::Find(state, call.clanId)
        .Activities(call.since, std::size_t(std::max(call.start, 0)), std::size_t(std::clamp(call.limit, 0, 100)));
}
// Members can't post news about memberships, roles and gifts: only the service reports these.
Done PostActivity(State& state, const PostClanActivity& call) {
    static constexpr std::string_view ofMembers[] = {"CLAN_MSG",       "CLAN_CUSTOM_MSG",    "CLAN_EVENT_START",
                                                     "CLAN_EVENT_END", "CLAN_MATCH_SUMMARY", "CLAN_REWARD_SUMMARY"};
    Clan clan = Clan::Find(state, call.clanId);
    std::string member = state.Account(call.user);
    if (clan.Role(member).empty() || std::ranges::find(ofMembers, call.type) == std::end(ofMembers)) throw Denied();
    Json extra = engine::ToJson(call.extra_data);
    if (extra.Print().size() > 20'000) throw Refusal{-40, "E_BAD_FIELD", "too much"};
    // Limits how fast a member can push out the news of others.
    constexpr std::int64_t Pause = 600;
    constexpr int Most = 20;
    auto isRecent = [&](auto& news) {
        const Json& told = *news.second;
        return told["creator"].Text() == member && told["told"].Long() > state.now() - Pause &&
               std::ranges::count(ofMembers, told["type"].Text()) > 0;
    };
    if (std::ranges::count_if(state.store.Below("clanfeed/" + clan.id + "/"), isRecent) >= Most)
        throw Refusal{-40, "E_BAD_FIELD", "too many news by one member"};
    AllianceMessage message = AllianceMessage::Read(extra["tag"].Text(), "");
    std::int64_t ended =
        message.state == eAllianceActivityCustomMessageState::WAR_OVER ? EndOfWar(state, message.league) : 0;
    // News about a war's result get the time when the war ended.
    if (ended) clan.moment = std::min(ended, state.now());
    clan.Report(call.type, member, extra);
    return {};
}

}  // namespace

const std::vector<Route>& ClanRoutes() {
    static const std::vector<Route> routes{
        On<ListRoles>(),         On<TrailOf>(),      On<FindClans>(),    On<ResetMembership>(),    On<DescribeClan>(),
        On<FoundClan>(),         On<ListInvites>(),  On<ChangeClan>(),   On<DropClanAttributes>(), On<DissolveClan>(),
        On<EnterClan>(),         On<QuitClan>(),     On<ExpelMember>(),  On<RaiseMember>(),        On<LowerMember>(),
        On<TransferOwnership>(), On<ListMembers>(),  On<ListRequests>(), On<AnswerRequests>(),     On<SendInvites>(),
        On<ListActivities>(),    On<PostActivity>(), On<CountRoles>(),
    };
    return routes;
}

}  // namespace localservice
