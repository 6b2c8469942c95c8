#pragma once
#include <string>

#include "engine/base/Ptr.h"

class CharacterDetails;

namespace DefeatText {

std::string Reason();  // why the player has lost or what would help, or else what the defeat means in this mode
// The opponents' remaining health. Empty if each round starts with full health, or if the reason already tells it.
std::string HealthLeft();
std::string News();    // why the player can't repeat this fight, for example because another player has won; else empty
bool HaveAlliesWon();  // the opponent has beaten the player, but has fallen to the player's allies since
bool CanComeBackStronger();
// After a defeat by a much stronger robot: the player's strongest robot that is too damaged to fight, unless it is much
// weaker than the winner, too. Null if there is none, or if a repair wouldn't help.
Ptr<CharacterDetails> WhomToRepair();

}  // namespace DefeatText
