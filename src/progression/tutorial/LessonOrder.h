#pragma once

enum class eCharacterNames : int;
enum class eTutorial : int;

namespace LessonOrder {

// The guided fight that comes now, or NONE.
eTutorial FightToGuide(bool askedInMenu);
void MarkLearnt();  // marks lessons as learnt if the player has already done what they teach
// Marks lessons as learnt that the player must have passed, judging by the number of robots and the progress in the
// story.
void MarkAfterUpdate();
eTutorial Next();  // the lesson that is due in the menu, or NONE
// The robot in the second loot case of the lesson on loot cases.
eCharacterNames SecondRobot();
void GiveFirstRobots();

}  // namespace LessonOrder
