#pragma once
#include <string>
#include <string_view>
#include <vector>

enum class eCharOutFitIDs : int;

// Other paint and pieces for robots. content/outfits/wardrobe.txt says who has which: what a robot doesn't have there,
// it doesn't wear, whoever asks for it.
namespace Outfits {

std::vector<eCharOutFitIDs> Of(std::string_view prefab);  // without its own look
std::vector<std::string> WhoHas(eCharOutFitIDs outfit);   // their prefabs

std::string EndingOf(std::string_view prefab, eCharOutFitIDs outfit);  // "+gala"; empty for its own look

// What a robot's body is built from: "k7r+gala", or "k7r" in its own look.
std::string LookOf(const std::string& prefab, eCharOutFitIDs outfit);

// The robot's own where it has no other.
eCharOutFitIDs OtherThan(std::string_view prefab, eCharOutFitIDs worn);

}  // namespace Outfits
