#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "localservice/Calendar.h"

// Bots are players that the service itself plays.
namespace localservice {

// The levels from which on players can fight each other, raid each other's defence teams and form alliances.
constexpr int VersusOpens = 4, RivalsOpen = 5, AlliancesOpen = 5;

// The usual bots: all except those that only appear in versus, only fill alliances or must not be opponents.
std::vector<std::string> Bots(const State& state);
// All bots that may be opponents.
std::vector<std::string> Fighters(const State& state);
constexpr const char* AllianceBot = "Bot_A";  // beginning of the names of bots that fill alliances
// Bots of about the player's level for a versus mode that opens at level `opensAt`. Creates new ones if needed.
std::vector<std::string> Peers(State& state, const std::string& player, int opensAt, std::size_t least = 10);
std::string AddBot(State& state, const std::string& name, const std::string& shown, const std::string& country,
                   int level);  // returns the account's number; the account may exist already

// Players who compete on a leaderboard, and the bots that fill it up.
struct Group {
    std::string id;
    std::vector<std::string> players, bots;
    // Factor for the bots' points, depending on the level of the group's first player.
    double pace = 1;
    bool Has(const std::string& number) const;
};
// Adds the player to a group of the event, unless the player is in one already. Returns the player's group.
Group JoinGroup(State& state, const Turn& turn, const std::string& number);
// Adds the player to a group, if the event has groups.
void EnterGroup(State& state, const std::string& leagueId, const std::string& number);
// The player's bot friends that have the level for the event.
std::vector<std::string> FriendsIn(const State& state, const Turn& turn, const std::string& player);
Group FindGroup(const State& state, const Turn& turn, const std::string& id);
// The player's group; its id is empty if there is none.
Group GroupOf(const State& state, const Turn& turn, const std::string& number);

// When the bots of a group begin to play. In a co-operative event, they wait until a player of the group looks at the
// event.
std::int64_t BeginsTogether(const State& state, const Turn& turn, const std::string& group);
// True if the group has beaten an opponent of its co-operative event. No other player may join it then, because the
// newcomer would miss the reward.
bool HasBeatenTogether(const State& state, const Turn& turn, const std::string& group);

// Replaces a player's old name in the results of co-operative events.
void RenameTogether(State& state, const std::string& from, const std::string& to);

// A bot's points in an event. The bot plays every few hours. `skill` is -1 for the worst bot and 1 for the best.
double BotScore(const BotPace& pace, const Turn& turn, const std::string& number, std::int64_t now, float skill);
float SkillIn(const Turn& turn, const std::string& number);

}  // namespace localservice
