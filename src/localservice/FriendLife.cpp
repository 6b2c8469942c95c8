// The service's own players as friends of players: they keep the rules that hold for everybody, and fight, ask and give
// at hours of their own.
#include <algorithm>

#include "localservice/ChatRooms.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"

namespace localservice {
namespace {

constexpr std::int64_t FriendDay = 86400;
constexpr int EnoughFriends = 5;  // of the service's own: then none of them asks any more
constexpr int MostFriendsHere = 12;

bool IsOwn(const State& state, const std::string& number) { return state.Record(number)["is_bot"].Bool(); }

std::vector<std::string> OwnFriends(const State& state, const std::string& player) {
    std::vector<std::string> friends = FriendsOf(state, player);
    std::erase_if(friends, [&](auto& number) { return !IsOwn(state, number); });
    return friends;
}

int Fights(const State& state, const std::string& player, const std::string& other) {
    Json counts = Between(state, player, other);
    return counts["won"].Int() + counts["lost"].Int();
}

// Within minutes, and more willingly when they know him; nobody refuses his first friendship. A refusal is silence.
void AnswerFriendRequests(State& state, const std::string& player) {
    for (const FriendRequest& request : FriendRequests(state)) {
        Random chance = ChanceOf("friend" + request.id);
        if (request.asker != player || !IsOwn(state, request.asked)) continue;
        if (state.now() < request.time + chance.Range(40, 600)) continue;
        bool isKnown =
            Fights(state, player, request.asked) > 0 ||
            (!AllianceOf(state, player).empty() && AllianceOf(state, player) == AllianceOf(state, request.asked));
        int friends = int(OwnFriends(state, player).size());
        float willing = friends == 0 ? 1 : friends >= MostFriendsHere ? 0 : isKnown ? 0.95f : 0.7f;
        if (chance.Chance(willing)) EndFriendRequest(state, request, true);
    }
}

// One whom the player has fought lately, or a member of his alliance.
std::string SomebodyHeKnows(const State& state, const std::string& player, Random& chance) {
    std::vector<std::string> known;
    const std::string folder = "between/" + player + "/";
    for (auto& [key, counts] : state.store.Below(folder)) known.push_back(key.substr(folder.size()));
    if (std::string alliance = AllianceOf(state, player); known.empty() && !alliance.empty())
        known = BotsThere(state, "#" + alliance);
    std::erase_if(known, [&](auto& number) { return !IsOwn(state, number) || AreFriends(state, player, number); });
    return known.empty() ? "" : chance.Pick(known);
}

// From the second day on, one a day at most, and never while another request waits.
void LetSomebodyAsk(State& state, const std::string& player) {
    std::int64_t day = state.now() / FriendDay, joined = state.Record(player)["joined"].Long();
    std::string key = "befriended/" + player;
    if (state.now() < joined + FriendDay || state.store.Get(key).Long() == day) return;
    Random chance = ChanceOf(key + std::to_string(day));
    if (state.now() % FriendDay < chance.Range(0, int(FriendDay) / 2)) return;  // not at the stroke of midnight
    state.store.Put(key, day);
    if (!FriendRequests(state, player).empty() || int(OwnFriends(state, player).size()) >= EnoughFriends) return;
    std::string who = chance.Chance(0.75f) ? SomebodyHeKnows(state, player, chance) : "";
    if (!who.empty()) AskToBeFriends(state, who, player);
}

}  // namespace

void KeepCompany(State& state, const std::string& player) {
    if (IsOwn(state, player)) return;
    AnswerFriendRequests(state, player);
    LetSomebodyAsk(state, player);
}

}  // namespace localservice
