#pragma once
#include <string>

#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"

// Challenges: two players fight for points, each at a time of his choice.
namespace localservice {

// Starts a challenge, and returns its id. Refuses it if the same player's last one to this opponent is still open. A
// bot's answer is decided at once and revealed later.
std::string Challenge(State& state, const std::string& from, const std::string& to, double score,
                      const std::string& robots = "");
bool AreFighting(const State& state, const std::string& one, const std::string& other);
// Decides the player's challenges that bots have answered by now, ends those whose time is over, and deletes old ones.
void EndChallenges(State& state, const std::string& player);
// Draws the score that a bot reaches. The stronger it is than the other player, the higher the score tends to be.
double DrawnScore(const State& state, const std::string& player, const std::string& against, Random& chance);

}  // namespace localservice
