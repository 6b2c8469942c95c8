#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
struct RobotStats;

// What stands at the top wherever a robot's stats are shown.
struct RobotHead {
    static void ShowNames(const CharacterDetails& robot, UILabel& first, UILabel& last);
    // Its rarity in stars, or in one emblem; blue ones for an overdriven robot.
    static void ShowStars(const CharacterDetails& robot, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          UISprite& emblem);
    // So many of them, as they are or with that sprite.
    static void ShowStars(int count, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          const std::string& sprite = "");
    static std::string Health(const CharacterDetails& robot, const RobotStats& now);  // "850 / 1001"
    // "399 +14": what its class changes against this opponent, in the colour of a gain or of a loss.
    static std::string Power(const RobotStats& inTeam, const RobotStats& now);
};
