#pragma once
#include "engine/base/Ptr.h"

class CharacterDetails;
class NodeFight;
enum class eTutorial : int;

// Which lessons of the menu make sense for the player now.
namespace DueLessons {

eTutorial Repair();                                     // HEAL_1 or REVIVE_1 for a robot that needs it, or NONE
void HasRepaired(bool revived);                         // he need not be taught, nor given a kit again
bool CanTakeUp(eTutorial lesson);                       // there is still something to learn by it
eTutorial ToTakeUp();                                   // one that he has left, or NONE
bool IsTeamDue();                                       // in the team's builder
Ptr<CharacterDetails> FindHurtRobot(eTutorial lesson);  // the best one that this repair lesson is about
// What the lesson on classes says before a story fight can be seen there: an arrow beside one of the player's robots,
// or, where teams fight, somebody to send who beats one of theirs.
bool ShowsClasses(const NodeFight& fight);

}  // namespace DueLessons
