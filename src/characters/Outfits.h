#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "characters/CharacterTypes.h"

class CharacterDetails;

// Other paint and pieces for robots. content/outfits/wardrobe.txt says who has which.
namespace Outfits {

std::vector<eCharOutFitIDs> Of(std::string_view prefab);  // without its own look
std::string NameOf(eCharOutFitIDs outfit);                // "gala", as its file; empty for none

// What a robot's body is built from: "k7r+gala", or "k7r" in its own look.
std::string LookOf(const CharacterDetails& robot);
std::string LookOf(const std::string& prefab, eCharOutFitIDs outfit);

}  // namespace Outfits
