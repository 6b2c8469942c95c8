#include <algorithm>

#include "engine/base/Crypto.h"
#include "localservice/Challenges.h"
#include "localservice/ChatRooms.h"
#include "localservice/FriendGifts.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/PlayerLife.h"

namespace localservice {
namespace {

constexpr std::int64_t FriendDay = 86400;
constexpr int EnoughFriends = 5;  // a player with so many bots as friends gets no more friend requests from bots
constexpr int MostFriendsHere = 12;

std::vector<std::string> OwnFriends(const State& state, const std::string& player) {
    std::vector<std::string> friends = FriendsOf(state, player);
    std::erase_if(friends, [&](auto& number) { return !state.IsBot(number); });
    return friends;
}

int Fights(const State& state, const std::string& player, const std::string& other) {
    Json counts = Between(state, player, other);
    return counts["won"].Int() + counts["lost"].Int();
}

// Bots always accept a player who has no bot friends yet. Bots that refuse don't answer.
void AnswerFriendRequests(State& state, const std::string& player) {
    for (const FriendRequest& request : FriendRequests(state, "", true)) {
        Random chance = ChanceOf("friend" + request.id);
        if (request.asker != player || !state.IsBot(request.asked) || HasAllFriends(state, player)) continue;
        std::int64_t answered = request.time + chance.Range(40, 600);
        if (state.now() < answered) continue;
        bool isKnown =
            Fights(state, player, request.asked) > 0 ||
            (!AllianceOf(state, player).empty() && AllianceOf(state, player) == AllianceOf(state, request.asked));
        int friends = int(OwnFriends(state, player).size());
        float willing = friends == 0 ? 1 : friends >= MostFriendsHere ? 0 : isKnown ? 0.95f : 0.7f;
        const bool agrees = chance.Chance(willing), isOver = request.end <= state.now();
        Moment then(state, answered);
        if (agrees || isOver) EndFriendRequest(state, request, agrees);
    }
}

// Picks a bot that the player has fought. If the player hasn't fought anybody yet, picks one that is online in the
// player's alliance. Never picks a friend. Empty if there is none.
std::string PickAcquaintance(const State& state, const std::string& player, Random& chance) {
    std::vector<std::string> known;
    const std::string folder = "between/" + player + "/";
    for (auto& [key, counts] : state.store.Below(folder)) known.push_back(key.substr(folder.size()));
    if (std::string alliance = AllianceOf(state, player); known.empty() && !alliance.empty())
        known = BotsThere(state, "#" + alliance);
    std::erase_if(known, [&](auto& number) { return !state.IsBot(number) || AreFriends(state, player, number); });
    return known.empty() ? "" : chance.Pick(known);
}

// Something that happens once a day, at an hour that depends on the day.
struct Daily {
    Daily(const State& state, const std::string& key)
        : day(state.now() / FriendDay),
          chance(ChanceOf(key + std::to_string(day))),
          moment(day * FriendDay + chance.Range(0, int(FriendDay) / 2)),
          isDue(moment <= state.now() && state.store.Get(key).Long() != day) {}
    std::int64_t day;
    Random chance;
    std::int64_t moment;
    bool isDue;
};

// A bot asks the player to be friends at most once a day, from the player's second day on.
void LetBotAskForFriendship(State& state, const std::string& player) {
    std::string key = "befriended/" + player;
    Daily asking(state, key);
    if (!asking.isDue || asking.moment < state.Record(player).joined + FriendDay) return;
    state.store.Put(key, asking.day);
    Moment then(state, asking.moment);
    if (!FriendRequests(state, player).empty() || HasAllFriends(state, player)) return;
    if (int(OwnFriends(state, player).size()) >= EnoughFriends) return;
    std::string who = asking.chance.Chance(0.75f) ? PickAcquaintance(state, player, asking.chance) : "";
    if (who.empty()) return;
    Achieve(state, {who}, asking.moment, asking.chance);  // so that the bot's profile page shows some recent progress
    AskToBeFriends(state, who, player);
}

// Each day, one of the player's bot friends makes progress, so that there is news. So do all of them that are far
// behind the players who are their friends.
void LetFriendsImprove(State& state, const std::string& player) {
    std::string key = "got on/" + player;
    Daily doing(state, key);
    if (!doing.isDue) return;
    state.store.Put(key, doing.day);
    const std::vector<std::string> friends = OwnFriends(state, player);
    Achieve(state, friends, doing.moment, doing.chance);
    for (const std::string& each : friends)
        if (LevelsBehind(state, each) >= FarBehindLevels) Achieve(state, {each}, doing.moment, doing.chance);
}

// Bots give the player a requested item within some hours, or not at all.
void LetFriendsGive(State& state, const std::string& player) {
    for (const Wish& wish : WishesFrom(state, player))
        for (const std::string& giver : OwnFriends(state, player)) {
            Random chance = ChanceOf(wish.id + giver);
            std::int64_t given = std::max(wish.time, FriendsSince(state, player, giver)) + chance.Range(300, 4 * 3600);
            if (!chance.Chance(0.6f) || state.now() < given) continue;
            Moment then(state, given);
            AnswerWish(state, wish.id, giver, true);
        }
}

void RequestItem(State& state, const std::string& who, Random& chance) {
    constexpr std::int64_t Lasts = 12 * 3600;
    static const Json things = OwnContent("items");
    std::string item = things[std::size_t(chance.Range(0, 3))].Text();
    if (PauseOfWishes(state, who) == 0) WishFor(state, who, Crypto::Hex(Crypto::Md5(item)), 3, Lasts);
}

// On most days, one of the player's bot friends challenges the player or requests an item.
void LetFriendTurnToPlayer(State& state, const std::string& player) {
    std::string key = "needed/" + player;
    Daily turning(state, key);
    if (!turning.isDue) return;
    state.store.Put(key, turning.day);
    Random& chance = turning.chance;
    std::vector<std::string> friends = OwnFriends(state, player);
    if (friends.empty()) return;
    std::string who = chance.Pick(friends);
    Moment then(state, std::max(turning.moment, FriendsSince(state, player, who)));
    float why = chance.Range(0.f, 1.f);
    bool mayFight = std::min(state.LevelOf(player), state.LevelOf(who)) >= VersusOpens;
    if (why < 0.3f) RequestItem(state, who, chance);
    else if (why < 0.8f && mayFight && !AreFighting(state, who, player))
        Challenge(state, who, player, DrawnScore(state, who, player, chance));
}

}  // namespace

void SimulateFriends(State& state, const std::string& player) {
    if (state.IsBot(player)) return;
    AnswerFriendRequests(state, player);
    LetBotAskForFriendship(state, player);
    LetFriendsImprove(state, player);
    LetFriendsGive(state, player);
    LetFriendTurnToPlayer(state, player);
    EndChallenges(state, player);
}

}  // namespace localservice
