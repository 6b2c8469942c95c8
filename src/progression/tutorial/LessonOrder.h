#pragma once

enum class eCharacterNames : int;
enum class eTutorial : int;

// The order of the lessons, and which of them the player doesn't need.
namespace LessonOrder {

// The guided fight that comes now, or NONE. The first one begins by itself. The others begin in the menu, where the
// player chooses who fights.
eTutorial FightToGuide(bool askedInMenu);
void MarkLearnt();  // marks lessons about things that the player has already done
// Marks the lessons that the player has passed in an older version of the game, judging by the progress in the story.
void MarkAfterUpdate();
eTutorial Next();  // the lesson that is due in the menu, or NONE
// The robot in the second loot case of the lesson on loot cases. If it is drawn at random, it stays the same until the
// game is closed.
eCharacterNames SecondRobot();
// Gives the robots of the lesson on loot cases to a player who has passed it and doesn't have them.
void GiveFirstRobots();

}  // namespace LessonOrder
