#pragma once
#include <string>

#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"

// Challenges: two players fight for points, each at a time of his choice.
namespace localservice {

// Starts a challenge. Refuses it if the same player's last one to this opponent is still open. A bot's answer is
// decided at once and revealed later.
std::string Challenge(State& state, const std::string& from, const std::string& to, double score,
                      const std::string& robots = "");
bool AreFighting(const State& state, const std::string& one, const std::string& other);
// Decides or ends the player's challenges whose time has come.
void EndChallenges(State& state, const std::string& player);
// Draws the score that a bot reaches. The stronger it is than the other player, the higher the score tends to be.
double DrawnScore(const State& state, const std::string& player, const std::string& against, Random& chance);

}  // namespace localservice
