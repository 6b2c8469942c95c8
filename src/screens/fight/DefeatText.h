#pragma once
#include <string>

#include "engine/base/Ptr.h"

class CharacterDetails;

// The texts that the player sees after a lost fight.
namespace DefeatText {

std::string Reason();        // why the player has lost or what would help, or else what the defeat means in this mode
std::string HealthLeft();    // the opponents' remaining health; empty if each round starts with full health, or
                             // if the reason already tells the health for the next try
std::string News();          // what has changed on the map since; empty if the player can try again
bool CanComeBackStronger();  // whether better robots would help
// The strongest robot that could have beaten the winner, but was too damaged to fight. Null if there is none.
Ptr<CharacterDetails> WhomToRepair();

}  // namespace DefeatText
