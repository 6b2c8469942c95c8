#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Json.h"

// What happens in alliances without their players' doing, and the steps that players and the service share.
namespace localservice {

struct State;

void SeedClans(State& state);                             // the service's own: content/localservice/alliances.json
void LiveOn(State& state, const std::string& clan);       // up to now: the service's players come, ask, rise, go
void CourtPlayer(State& state, const std::string& user);  // answers to his requests, invitations

// Requests or invitations, in the order in which they came: their ids say nothing of it.
std::vector<std::pair<std::string, const Json*>> AsTheyCame(const State& state, const std::string& folder);
std::string AskToJoin(State& state, const std::string& clan, const std::string& user);  // the request's id
bool AnswerRequest(State& state, const std::string& clan, const std::string& request, bool accept,
                   const std::string& role, const std::string& by);  // false when it can't be followed any more
void Invite(State& state, const std::string& clan, const std::string& user, const std::string& by);
void AnswerInvites(State& state, const std::string& clan);  // by the service's own players
Json DescribeInvite(State& state, const std::string& id, const Json& invite);

// What one of the service's own players sends into a fight stands on his page from then on: "Zada|STAR_2|0|1|7|0;..."
// Whose level was told with them keeps it; else it is at least one at which players have such robots.
void Reveal(State& state, const std::string& number, const std::string& robots, bool keepsLevel);

}  // namespace localservice
