#pragma once
#include <cstdint>
#include <string>

// Wars between alliances: who takes part, who fights whom, and what the service's own players do on both sides.
namespace localservice {

class Clan;
struct State;

// Brings an alliance's wars up to now, also those that have come and gone since that moment. Members of its own set
// robots up and attack at hours of their own, and write it into what their alliance shares, as every player's game
// does.
void LiveWars(State& state, const std::string& clan, std::int64_t since);
// Of a player who leaves while guards are set up: he may be about to fight for the other side.
void TakeGuardsAlong(State& state, const Clan& clan, const std::string& member);
std::int64_t EndOfWar(const State& state, const std::string& league);  // 0: that is none

}  // namespace localservice
