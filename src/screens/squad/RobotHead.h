#pragma once
#include <string>
#include <vector>

#include "engine/widgets/Widgets.h"

class CharacterDetails;
struct RobotStats;

// The name, stars and stats at the top of pages and popups about a robot.
struct RobotHead {
    static void ShowNames(const CharacterDetails& robot, UILabel& first, UILabel& last);
    // Shows the rarity as stars or as an emblem. They are blue for a robot with an overdrive.
    static void ShowStars(const CharacterDetails& robot, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          UISprite& emblem);
    // Shows this number of stars. `sprite` replaces their picture.
    static void ShowStars(int count, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          const std::string& sprite = "");
    // The present and the full health: "850 / 1001".
    static std::string Health(const CharacterDetails& robot, const RobotStats& now);
    // "399 +14": the second number is the effect of the class against this opponent, green for a gain and red for a
    // loss.
    static std::string Power(const RobotStats& inTeam, const RobotStats& now);
};
