#pragma once
#include <string>

// What the player reads about a fight that he has lost.
namespace DefeatText {

std::string Reason();        // what would help, else what the defeat means where he fought
std::string News();          // what has become of that place since; empty: he may try again
bool CanComeBackStronger();  // when he has made his robots better

}  // namespace DefeatText
