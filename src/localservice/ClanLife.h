#pragma once
#include <string>
#include <vector>

#include "characters/SquadInfo.h"
#include "engine/base/Json.h"

class CharMasterCollection;
enum class eCharacterNames : int;

// What happens in alliances without their players' doing, and the steps that players and the service share.
namespace localservice {

struct State;

void SeedClans(State& state);                             // the service's own: content/localservice/alliances.json
void LiveOn(State& state, const std::string& clan);       // up to now: the service's players come, ask, rise, go
void CourtPlayer(State& state, const std::string& user);  // answers to his requests, invitations

std::string AskToJoin(State& state, const std::string& clan, const std::string& user);  // the request's id
bool AnswerRequest(State& state, const std::string& clan, const std::string& request, bool accept,
                   const std::string& role, const std::string& by);  // false when it can't be followed any more
void Invite(State& state, const std::string& clan, const std::string& user, const std::string& by);
void AnswerInvites(State& state, const std::string& clan);  // by the service's own players
Json DescribeInvite(State& state, const std::string& id, const Json& invite);

// That the player's profile shows, the strongest first: all, or those who are at least so strong.
std::vector<SquadInfo> RobotsOf(const Json& account, double least = 0);
int RankOf(const Json& account, const SquadInfo& robot);  // as players count it, from 1; 0: he has none
// The robot of that name as a page shows it when it is so strong: of the lowest rarity that can be.
std::string ShownAs(eCharacterNames name, float rating);
// A player's page, on which the best robots are such as others of his level have.
std::string Equipped(const std::string& page, int level);
// What one of the service's own players sends into a fight stands on his page from then on: "Zada|STAR_2|0|1|7|0;..."
// Whose level was told with them keeps it; else it is at least one at which players have such robots.
void Reveal(State& state, const std::string& number, const std::string& robots, bool keepsLevel);
// As the service found them when it started: the game's own catalogue is made anew while the service's threads read.
const CharMasterCollection& KnownRobots();

}  // namespace localservice
