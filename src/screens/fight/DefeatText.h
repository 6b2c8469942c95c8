#pragma once
#include <string>

#include "engine/base/Ptr.h"

class CharacterDetails;

// What the player reads about a fight that he has lost.
namespace DefeatText {

std::string Reason();        // what would help, else what the defeat means where he fought
std::string HealthLeft();    // of the other side; empty where each round begins anew
std::string News();          // what has become of that place since; empty: he may try again
bool CanComeBackStronger();  // when he has made his robots better
// The strongest that would stand up to the winner, and was too badly hurt to be sent; null: there is none.
Ptr<CharacterDetails> WhomToRepair();

}  // namespace DefeatText
