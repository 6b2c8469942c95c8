#pragma once
#include "engine/base/Ptr.h"

class CharacterDetails;
class NodeFight;
enum class eTutorial : int;

// Which lessons in the menu make sense for the player now.
namespace DueLessons {

eTutorial Repair();                // the lesson HEAL_1 or REVIVE_1 if a robot needs that repair, or NONE
void HasRepaired(bool revived);    // the player has used a kit, and needs neither the lesson nor a free kit
bool CanTakeUp(eTutorial lesson);  // the player can still learn something from this lesson
eTutorial ToTakeUp();              // a lesson that the player has left, or NONE
bool IsTeamDue();                  // the lesson on the page for building a team
Ptr<CharacterDetails> FindHurtRobot(eTutorial lesson);  // the best robot for this repair lesson
// Whether the lesson on classes has something to show before this story fight: an arrow beside one of the player's
// robots, or in a team fight a robot whose class beats that of an opponent.
bool ShowsClasses(const NodeFight& fight);

}  // namespace DueLessons
