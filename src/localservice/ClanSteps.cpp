#include "engine/base/Sort.h"
#include "localservice/ChatRooms.h"
#include "localservice/ClanLife.h"
#include "localservice/Clans.h"
#include "localservice/Friends.h"
#include "localservice/PlayerLife.h"
#include "online/backend/WireText.h"

namespace localservice {

constexpr std::int64_t RequestsLast = 3 * 86400, InvitesLast = 7 * 86400;

std::vector<std::pair<std::string, const Json*>> AsTheyCame(const State& state, const std::string& folder) {
    auto all = state.store.Below(folder);
    StableSort(all, {}, [](auto& entry) { return (*entry.second)["time"].Long(); });
    return all;
}

std::string AskToJoin(State& state, const std::string& clan, const std::string& user) {
    std::string id = NewGuidDigits();
    state.store.Put("clanrequest/" + clan + "/" + id,
                    Json::Object({{"user", user}, {"time", state.now()}, {"expires", state.now() + RequestsLast}}));
    state.store.Put("clanasked/" + user + "/" + clan, id);
    LimitLeft(state, state.store.Below("clanrequest/" + clan + "/"), "user");
    return id;
}

bool AnswerRequest(State& state, const std::string& clanId, const std::string& requestId, bool accept,
                   const std::string& role, const std::string& by) {
    Clan clan = Clan::Find(state, clanId);
    std::string key = "clanrequest/" + clan.id + "/" + requestId;
    Json request = state.store.Get(key);
    std::string user = request["user"].Text();
    if (!request) return false;
    bool isOpen = AllianceOf(state, user).empty() && request["expires"].Long() > state.now();
    if (accept && isOpen && clan.IsFull()) return false;  // the request stays open until somebody has left
    state.store.Remove(key);
    state.store.Remove("clanasked/" + user + "/" + clan.id);
    if (!isOpen) return !accept;  // the player isn't waiting any more, and gets no notice
    if (accept) clan.TakeIn(user, role, by);
    state.Notify(user, Json::Object({{"msg", accept ? "clan_membership_accepted" : "clan_membership_rejected"},
                                     {"custom", Json::Object({{"clan", clan.Describe()}})}}));
    return true;
}

Json DescribeInvite(State& state, const std::string& id, const Json& invite) {
    return Json::Object({{"id", id},
                         {"sent_time", state.Date(invite["time"].Long())},
                         {"expiry_time", state.Date(invite["expires"].Long())},
                         {"clan", Clan::Find(state, invite["clan"].Text()).Describe()},
                         {"role", invite["role"]},
                         {"sender", state.Record(invite["by"].Text()).UserName()},
                         {"sender_name", DisplayNameOf(state, invite["by"].Text())}});
}
void Invite(State& state, const std::string& clan, const std::string& user, const std::string& by) {
    std::string folder = "claninvite/" + user + "/", id = NewGuidDigits();
    auto known = AsTheyCame(state, folder);
    // Only one invitation of each player stays, so that nobody can push out those of others.
    for (auto& [key, invite] : known)
        if ((*invite)["clan"].Text() == clan || (*invite)["by"].Text() == by ||
            (*invite)["expires"].Long() <= state.now())
            state.store.Remove(key);
    if (known.size() > 50) state.store.Remove(known.front().first);
    Json invite = Json::Object({{"clan", clan},
                                {"by", by},
                                {"role", "member"},
                                {"time", state.now()},
                                {"expires", state.now() + InvitesLast}});
    state.store.Put(folder + id, invite);
    if (state.IsBot(user)) CountInvites(state, user);
    else CountUp(state, user, "x8");  // the number of open invitations; the player's game corrects it later
    Json told = DescribeInvite(state, id, invite), whose = told["clan"];
    told.Remove("clan");
    state.Notify(user,
                 Json::Object({{"msg", "clan_invite"}, {"custom", Json::Object({{"invite", told}, {"clan", whose}})}}));
}

void AnswerInvites(State& state, const std::string& clanId) {
    for (auto& [key, stored] : state.store.Below("claninvite/")) {
        const Json invite = *stored;
        std::size_t folder = key.find('/') + 1;
        std::string user = key.substr(folder, key.rfind('/') - folder);
        if (invite["clan"].Text() != clanId || !state.IsBot(user)) continue;
        Random chance = ChanceOf(key);
        Clan clan = Clan::Find(state, clanId);
        clan.moment = invite["time"].Long() + chance.Range(20, 400);
        if (clan.moment > state.now()) continue;
        state.store.Remove(key);
        CountInvites(state, user);
        if (AllianceOf(state, user).empty() && !clan.IsFull() && chance.Chance(0.85f))
            clan.TakeIn(user, invite["role"].Text(), invite["by"].Text());
    }
}

}  // namespace localservice
