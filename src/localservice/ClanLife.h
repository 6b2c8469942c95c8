#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Json.h"

namespace localservice {

struct State;

void SeedClans(State& state);  // creates the service's alliances from alliances.json; at later starts, updates them
// Simulates what has happened in an alliance up to now.
void CatchUp(State& state, const std::string& clan);
// Lets bots that lead alliances answer a player's join requests, and invite the player.
void ApproachPlayer(State& state, const std::string& user);

// Requests or invitations, the oldest first.
std::vector<std::pair<std::string, const Json*>> AsTheyCame(const State& state, const std::string& folder);
std::string AskToJoin(State& state, const std::string& clan, const std::string& user);  // returns the request's id
// False if there is no such request, or if the player can't be accepted now.
bool AnswerRequest(State& state, const std::string& clan, const std::string& request, bool accept,
                   const std::string& role, const std::string& by);
void Invite(State& state, const std::string& clan, const std::string& user, const std::string& by);
void AnswerInvites(State& state, const std::string& clan);
Json DescribeInvite(State& state, const std::string& id, const Json& invite);

// Adds robots to a bot's profile page: "Zada|STAR_2|0|1|7|0;...". With `keepsLevel`, robots that are too strong for the
// bot's level get weaker. Otherwise, the bot reaches a level that suits them.
void Reveal(State& state, const std::string& number, const std::string& robots, bool keepsLevel);

}  // namespace localservice
