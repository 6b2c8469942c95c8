#pragma once

enum class eCharacterNames : int;
enum class eTutorial : int;

// In which order the lessons come, and what the player need not be taught.
namespace LessonOrder {

// The guided fight that comes now, or NONE. The first one begins by itself; to the others the player comes from the
// menu, where he says who fights.
eTutorial FightToGuide(bool askedInMenu);
void MarkLearnt();  // what he has done by himself
// The same for a save of an older version, as far as its story tells. Nobody loses his progress because the lessons
// have changed.
void MarkAfterUpdate();
eTutorial Next();               // the lesson of the menu that is due, or NONE
eCharacterNames SecondRobot();  // in the second loot case; one may be drawn, once a run
void GiveFirstRobots();         // to whoever is past the lesson that does it, and lacks one

}  // namespace LessonOrder
