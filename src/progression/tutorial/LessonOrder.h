#pragma once

enum class eCharacterNames : int;
enum class eTutorial : int;

namespace LessonOrder {

// The guided fight that comes now, or NONE.
eTutorial FightToGuide(bool askedInMenu);
void MarkLearnt();  // marks lessons about things that the player has already done
// Marks the lessons that the player has passed in an older version of the game, judging by what the player has reached.
void MarkAfterUpdate();
eTutorial Next();  // the lesson that is due in the menu, or NONE
// The robot in the second loot case of the lesson on loot cases.
eCharacterNames SecondRobot();
void GiveFirstRobots();

}  // namespace LessonOrder
