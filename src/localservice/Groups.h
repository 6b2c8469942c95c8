#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "localservice/Calendar.h"

// Bots (players that the service itself plays), and the groups in which they compete with players.
namespace localservice {

// The levels from which on players fight each other, raid each other's defence teams, and form alliances. Bots follow
// the same rules.
constexpr int VersusOpens = 4, RivalsOpen = 5, AlliancesOpen = 5;

// Account numbers of the usual bots. Not among them are bots that only appear in versus or only fill alliances, and
// some reserved ones, which the game never offers as opponents.
std::vector<std::string> Bots(const State& state);
// All bots that may have won in versus: all except the reserved ones.
std::vector<std::string> Fighters(const State& state);
constexpr const char* AllianceBot = "Bot_A";  // beginning of the names of bots that fill alliances
// The bots that a player can meet in a versus mode, which opens at the level `opensAt`. They are of about his level. If
// there are too few, new ones are created.
std::vector<std::string> Peers(State& state, const std::string& player, int opensAt, std::size_t least = 10);
std::string AddBot(State& state, const std::string& name, const std::string& shown, const std::string& country,
                   int level);  // returns the account's number; the account may exist already

// A group for a leaderboard. It consists of players, in the order in which they joined, and bots in the free places.
struct Group {
    std::string id;
    std::vector<std::string> players, bots;
    // Factor for the bots' points, depending on the strength of the player for whom the group was created.
    double pace = 1;
    bool Has(const std::string& number) const;
};
Group JoinGroup(State& state, const Turn& turn, const std::string& number);  // or returns the player's present group
void EnterGroup(State& state, const std::string& leagueId, const std::string& number);  // if that event has groups
// The bots that were the player's friends before the event ended and have the level for it.
std::vector<std::string> FriendsIn(const State& state, const Turn& turn, const std::string& player);
Group FindGroup(const State& state, const Turn& turn, const std::string& id);
Group GroupOf(const State& state, const Turn& turn, const std::string& number);  // its id is empty if there is none

// When the bots of a group begin to play in an event. In co-operative events, that is when the first player looks at
// it.
std::int64_t BeginsTogether(const State& state, const Turn& turn, const std::string& group);
// Whether the group has already beaten an opponent of its co-operative event. A player who joined now would miss the
// reward.
bool HasBeatenTogether(const State& state, const Turn& turn, const std::string& group);

// The results of co-operative events contain user names. If a player changes his name, his results get the new one.
void RenameTogether(State& state, const std::string& from, const std::string& to);

// A bot's points on a leaderboard at that time. It gains points in sessions, at certain hours and with changing
// success, so bots overtake each other. `skill` is -1 for the worst bot and 1 for the best.
double BotScore(const BotPace& pace, const Turn& turn, const std::string& number, std::int64_t now, float skill);
float SkillIn(const Turn& turn, const std::string& number);

}  // namespace localservice
