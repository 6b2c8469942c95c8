#pragma once
#include <string>
#include <string_view>
#include <vector>

enum class eCharOutFitIDs : int;

// Outfits change a robot's paint and parts. content/outfits/wardrobe.txt lists the outfits of each robot.
namespace Outfits {

std::vector<eCharOutFitIDs> Of(std::string_view prefab);  // without the default looks
std::vector<std::string> WhoHas(eCharOutFitIDs outfit);   // prefabs of the robots that have it

std::string EndingOf(std::string_view prefab, eCharOutFitIDs outfit);  // "+gala"; empty for the default looks

// The name of a robot's body: "k7r+gala", or "k7r" with its default looks.
std::string LookOf(const std::string& prefab, eCharOutFitIDs outfit);

// Another outfit than `worn`, if the robot has one.
eCharOutFitIDs OtherThan(std::string_view prefab, eCharOutFitIDs worn);

}  // namespace Outfits
