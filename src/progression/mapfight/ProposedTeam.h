#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class MapPlace;
class MapProgress;
class MatchUp;

// The team for a fight on a map. The game proposes one until the player builds a team.
namespace ProposedTeam {

using Robots = std::vector<Ptr<CharacterDetails>>;

void Gather(const MapPlace& place);  // builds the team for the fight there, if the player fights it alone
void Gather(MapProgress& map, const MatchUp& match);

// Returns a strong robot that the proposed team leaves out because it is badly damaged, preferably one that has just
// fought. Null if there is none, or if the player has built the team.
Ptr<CharacterDetails> WhoIsMissing(const MapPlace& place);
Ptr<CharacterDetails> WhoIsMissing(const MatchUp& match, const Robots& present);
// Returns a robot of the team that doesn't fight now, but would if it weren't badly damaged.
Ptr<CharacterDetails> WhoSitsOut(const MatchUp& match, const Robots& team);
// If one of the robots that the player has chosen can't enter this fight, returns the strongest one that can and isn't
// badly damaged. Null if the team has it already.
Ptr<CharacterDetails> WhoStaysAtHome(const MatchUp& match, const Robots& present);
// A robot that has taken the place of another one in the proposed team, although that one could fight.
struct Change {
    Ptr<CharacterDetails> comes, goes;
};
Change TakeChange();

}  // namespace ProposedTeam
