#pragma once
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "localservice/ServiceRoutes.h"

// Fights for points between two players, each at his own hour.
namespace localservice {

// Refuses a second one between the same two. One of the service's own players has his answer ready from that moment on.
std::string Challenge(State& state, const std::string& from, const std::string& to, double score,
                      const std::string& robots = "");
bool AreFighting(const State& state, const std::string& one, const std::string& other);
void EndChallenges(State& state, const std::string& player);  // those whose time has come
// What one of the service's own players reaches, by the strength of both alone.
double DrawnScore(const State& state, const std::string& player, const std::string& against, Random& chance);

}  // namespace localservice
