#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "robots/SquadInfo.h"

// What the service's own players achieve with their robots. Their pages show it, and their news tell it, from the same
// moment on.
namespace localservice {

struct PlayerRecord;
struct ShownProfile;
struct State;

// Each hour since then, of the last two days, has a moment, and chances of its own for whom it is about.
struct LivedHour {
    std::int64_t moment;
    Random chance;
};
std::vector<LivedHour> HoursSince(std::int64_t from, std::int64_t now, const std::string& whose);

struct Feat {
    std::string player;
    SquadInfo robot;
    int rank = 0;                                     // that it has reached, from 1; 0: he has found it
    bool IsOfRobot() const { return robot.Valid(); }  // else he has reached a level
};
// One of them, if any of them can.
std::optional<Feat> Achieve(State& state, std::vector<std::string> players, std::int64_t moment, Random& chance);
// A player's friends keep pace with him, some a bit ahead and some behind, so that each can win their duels. So many
// levels one of them has yet to go; from 0 down he waits for the player. Who has no player for a friend goes on and on.
int LevelsToGo(const State& state, const std::string& number);
constexpr int FarBehind = 2;  // then he cares for nothing else
// He has reached that level, if it is above his own: his page says so.
void Reach(PlayerRecord& record, int level, std::int64_t moment);
void NoteLevel(State& state, const std::string& number, int level, std::int64_t moment);
std::int64_t LastSeen(const State& state);                // when somebody was there to see how they live
void LiveAlone(State& state);                             // those without an alliance, up to now
void CountInvites(State& state, const std::string& bot);  // into alliances, that wait for one of the service's own
// What his page shows from now on besides has been his all along: it counts in his strength already.
void KeepStrength(PlayerRecord& record, const ShownProfile& page);

}  // namespace localservice
