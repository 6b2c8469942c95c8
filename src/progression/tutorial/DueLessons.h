#pragma once
#include "engine/base/Ptr.h"

class CharacterDetails;
class NodeFight;
enum class eTutorial : int;

namespace DueLessons {

eTutorial Repair();  // the lesson HEAL_1 or REVIVE_1 if a robot needs that repair, or NONE
void HasRepaired(bool revived);
bool CanTakeUp(eTutorial lesson);  // the player can still learn something from this lesson
eTutorial ToTakeUp();              // a lesson that the player has skipped and can take up again, or NONE
bool IsTeamDue();
Ptr<CharacterDetails> FindHurtRobot(eTutorial lesson);
// Whether the lesson on classes has something to show before this story fight.
bool ShowsClasses(const NodeFight& fight);

}  // namespace DueLessons
