#pragma once

// The guided fights are tutorials with rules of their own.
namespace GuidedFight {

bool IsFirst();  // the player's first fight, in which special moves always hit and wait for the player
bool IsSecond();
bool IsInFirstTutorial();  // the first tutorial is running, maybe as a repetition
// The player hasn't learnt yet how to upgrade and repair robots.
bool IsBeginner();

}  // namespace GuidedFight
