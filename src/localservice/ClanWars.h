#pragma once
#include <cstdint>
#include <string>

// Wars between alliances: which alliances take part, who their rivals are, and what bots do on both sides.
struct OBAppStateEntry;

namespace localservice {

class Clan;
struct State;

// Simulates the alliance's wars up to now: those that run, and those that have ended since the given moment. Bots place
// defenders and attack at certain hours. Their moves go into the alliance's shared data, where players' games write
// theirs.
void LiveWars(State& state, const std::string& clan, std::int64_t since);
// Call it when a member leaves: removes his defenders from wars in which the attacks haven't begun, because he may
// fight for the other side.
void RemoveDefendersOf(State& state, const Clan& clan, const std::string& member);
// Checks what a member writes into the alliance's shared data, if it belongs to a war. The service replaces what it can
// find out itself. Returns false if the entry must be left out, because it would delete what is still needed.
bool CheckWarRecord(State& state, const std::string& clan, const std::string& member, OBAppStateEntry& entry);
std::int64_t EndOfWar(const State& state, const std::string& league);  // 0 if the event isn't a war

}  // namespace localservice
