#pragma once
#include <cstdint>
#include <string>

struct OBAppStateEntry;

namespace localservice {

class Clan;
struct State;

// Simulates the alliance's wars that run now or have ended since the given moment.
void LiveWars(State& state, const std::string& clan, std::int64_t since);
// Removes the defenders of a member who leaves before the attacks, because the member may fight for the other side.
// Later, removes the record of a member who has taken no part.
void RemoveDefendersOf(State& state, const Clan& clan, const std::string& member);
// Notes which place of a war the member attacks, if this is the key of the lock that a game takes for it. `isNew` is
// false if the member only extends the lock.
void BeginWarFight(State& state, const std::string& clan, const std::string& member, const std::string& lock,
                   bool isNew = true);
// Corrects what a member writes about a war into the alliance's shared data. False if the entry must be left out.
bool CheckWarRecord(State& state, const std::string& clan, const std::string& member, OBAppStateEntry& entry);
std::int64_t EndOfWar(const State& state, const std::string& league);  // 0 if the event isn't a war

}  // namespace localservice
