#pragma once

// How far the player is in learning to fight: the guided fights follow rules of their own.
namespace GuidedFight {

bool IsFirst();  // in which special moves always connect and wait for the player
bool IsSecond();
bool IsInFirstTutorial();  // its step, finished before or not
// Has not learnt yet how robots are upgraded and repaired: his own are whole after each fight.
bool IsBeginner();

}  // namespace GuidedFight
