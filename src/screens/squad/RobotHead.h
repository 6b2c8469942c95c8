#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
struct RobotStats;

struct RobotHead {
    static void ShowNames(const CharacterDetails& robot, UILabel& first, UILabel& last);
    // Shows the rarity as stars or as an emblem.
    static void ShowStars(const CharacterDetails& robot, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          UISprite& emblem);
    // Shows `count` stars. `sprite` is their picture; if it is empty, they keep the one that they have.
    static void ShowStars(int count, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          const std::string& sprite = "");
    static std::string Health(const CharacterDetails& robot, const RobotStats& now);
    // The robot's power, such as "399 +14". The second number is the effect of the robot's class against this opponent,
    // green for a gain and red for a loss.
    static std::string Power(const RobotStats& inTeam, const RobotStats& now);
};
