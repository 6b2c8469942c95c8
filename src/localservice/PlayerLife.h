#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "robots/SquadInfo.h"

namespace localservice {

struct PlayerRecord;
struct ShownProfile;
struct State;

// One random moment in an hour, with that hour's random numbers. `HoursSince` goes back two days at most.
struct LivedHour {
    std::int64_t moment;
    Random chance;
};
std::vector<LivedHour> HoursSince(std::int64_t from, std::int64_t now, const std::string& whose);

struct Feat {
    std::string player;
    SquadInfo robot;
    int rank = 0;                                     // new rank of the robot, from 1; 0: the bot has found it
    bool IsOfRobot() const { return robot.Valid(); }  // otherwise the bot has reached a new level
};
// Lets one of the bots make progress; null if none can.
std::optional<Feat> Achieve(State& state, std::vector<std::string> players, std::int64_t moment, Random& chance);
// How many levels a bot is behind the players who are its friends. 1 without such friends.
int LevelsBehind(const State& state, const std::string& number);
constexpr int FarBehindLevels = 2;  // a bot that is so many levels behind only raises its level
// Raises a bot to this level. Does nothing if the bot has reached it already.
void Reach(PlayerRecord& record, int level, std::int64_t moment);
void NoteLevel(State& state, const std::string& number, int level, std::int64_t moment);
std::int64_t LastSeen(const State& state);  // when bots without an alliance were last simulated
void SimulateLoners(State& state);
// Updates the number of alliance invitations that wait for the bot.
void CountInvites(State& state, const std::string& bot);
// Keeps the bot's strength as it is, although `page` shows new robots. Call it before saving the page.
void KeepStrength(PlayerRecord& record, const ShownProfile& page);

}  // namespace localservice
