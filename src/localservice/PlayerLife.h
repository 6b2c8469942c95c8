#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "robots/SquadInfo.h"

// The progress that bots make with their robots. It appears on their pages and in their activities at the same time.
namespace localservice {

struct PlayerRecord;
struct ShownProfile;
struct State;

// An hour in which bots act: a moment within it, and random numbers that only depend on the hour and on `whose`.
// HoursSince returns no more than the last two days.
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
// Lets one of these bots make progress, if any of them can.
std::optional<Feat> Achieve(State& state, std::vector<std::string> players, std::int64_t moment, Random& chance);
// Bots that are friends of a player keep up with him, some a little ahead and some behind, so that either side can win
// a challenge. Returns how many levels the bot is behind its goal. At 0 or less its level waits for the player. A bot
// without such a friend is always 1 behind, so that it makes progress.
int LevelsBehind(const State& state, const std::string& number);
constexpr int FarBehindLevels = 2;  // a bot that is so many levels behind only raises its level
// Raises the bot to that level, also on its page, unless its level is higher already.
void Reach(PlayerRecord& record, int level, std::int64_t moment);
void NoteLevel(State& state, const std::string& number, int level, std::int64_t moment);
std::int64_t LastSeen(const State& state);  // when bots without an alliance were last simulated
void SimulateLoners(State& state);          // simulates bots without an alliance up to now
// Updates the number of alliance invitations that wait for the bot.
void CountInvites(State& state, const std::string& bot);
// Call it before new robots appear on the bot's page. The bot's strength stays the same: it already included robots
// that the page didn't show.
void KeepStrength(PlayerRecord& record, const ShownProfile& page);

}  // namespace localservice
