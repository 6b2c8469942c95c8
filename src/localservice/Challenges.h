#pragma once
#include <string>

#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"

namespace localservice {

// Starts a challenge, and returns its id. Refuses it if this player's last challenge to the same opponent is still
// open.
std::string Challenge(State& state, const std::string& from, const std::string& to, double score,
                      const std::string& robots = "");
bool AreFighting(const State& state, const std::string& one, const std::string& other);
// Decides the player's challenges that bots have answered by now, ends those whose time is over, and deletes old ones.
void EndChallenges(State& state, const std::string& player);
// The higher the player's level is compared with the opponent's, the higher the score tends to be.
double DrawnScore(const State& state, const std::string& player, const std::string& against, Random& chance);

}  // namespace localservice
