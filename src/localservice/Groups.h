#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "localservice/Calendar.h"

// The service's own players, and the groups in which they compete with the real ones.
namespace localservice {

// The levels from which on players fight each other, break into each other's garages, and form alliances. The service's
// own keep to them.
constexpr int VersusOpens = 4, RivalsOpen = 5, AlliancesOpen = 5;

// Accounts by number; not those that stand for a robot's fans, nor those that are there for versus alone
// or to fill alliances.
std::vector<std::string> Bots(const State& state);
std::vector<std::string> Fighters(const State& state);  // with the last ones: whoever may have won in versus
constexpr const char* AllianceBot = "Bot_A";            // how the names of the last ones begin
// Whom this player meets in versus, where it opens at that level: the service's own of about his own one. Where there
// are fewer, new ones come.
std::vector<std::string> Peers(State& state, const std::string& player, int opensAt, std::size_t least = 10);
std::string AddBot(State& state, const std::string& name, const std::string& shown, const std::string& country,
                   int level);  // the account's number, old or new

// A small board near one's own strength: real players as they come, and the service's own in the free places.
struct Group {
    std::string id;
    std::vector<std::string> players, bots;
    double pace = 1;  // of the bots, by the strength of whom the group was made for
    bool Has(const std::string& number) const;
};
Group JoinGroup(State& state, const Turn& turn, const std::string& number);  // the one that he is in already, if any
void EnterGroup(State& state, const std::string& leagueId, const std::string& number);  // if that event has groups
// His friends whom the service plays, as far as they had become that before the event ended, and it is open to them.
std::vector<std::string> FriendsIn(const State& state, const Turn& turn, const std::string& player);
Group FindGroup(const State& state, const Turn& turn, const std::string& id);
Group GroupOf(const State& state, const Turn& turn, const std::string& number);  // without an id when he is in none

// From when on the service's own players are in a group's event: where all fight together, from the first real one's
// first look.
std::int64_t BeginsTogether(const State& state, const Turn& turn, const std::string& group);
// A group has taken down an opponent of its co-operative event: who came now would have missed that prize.
bool HasBeatenTogether(const State& state, const Turn& turn, const std::string& group);

// What players do together names them by their user names. Who changes his takes along what he has done.
void RenameTogether(State& state, const std::string& from, const std::string& to);

// What one of the service's players has reached on a board by then. It gains something in each of its sessions, which
// come at hours of its own and go now better, now worse: so they overtake each other. Skill, from -1 to 1, says where
// in the pace's spread it stands.
double BotScore(const BotPace& pace, const Turn& turn, const std::string& number, std::int64_t now, float skill);
float SkillIn(const Turn& turn, const std::string& number);

}  // namespace localservice
