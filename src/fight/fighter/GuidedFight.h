#pragma once

// The guided fights are tutorials with rules of their own.
namespace GuidedFight {

bool IsFirst();  // whether this is the player's first fight
bool IsSecond();
bool IsInFirstTutorial();  // the first tutorial is running, maybe as a repetition
// The player hasn't finished the first lessons.
bool IsBeginner();

}  // namespace GuidedFight
