#include "screens/squad/RobotHead.h"

#include <cmath>
#include <cstdlib>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/SquadLook.h"

void RobotHead::ShowNames(const CharacterDetails& robot, UILabel& first, UILabel& last) {
    std::string name = robot.GetLocalizedLastName(), above = robot.GetLocalizedFirstName();
    // Many robots have only one name. Their nickname then stands above it.
    if (name.find(above) != name.npos || above.find(name) != above.npos) above = ToUpper(Localize(robot.m_nickName));
    first.SetText(above);
    last.SetText(name);
}

void RobotHead::ShowStars(const CharacterDetails& robot, UIGrid& grid, const std::vector<Ref<UISprite>>& stars,
                          UISprite& emblem) {
    std::string sprite = SquadLook::GetRaritySprite(robot);
    int count = robot.GetCharacterStars();
    emblem.SetSprite(sprite);
    emblem.Object().SetActive(count < 0);
    grid.Object().SetActive(count >= 0);
    ShowStars(count, grid, stars, sprite);
}

void RobotHead::ShowStars(int count, UIGrid& grid, const std::vector<Ref<UISprite>>& stars, const std::string& sprite) {
    for (int i = 0; i < int(stars.size()); ++i) {
        if (!sprite.empty()) stars[std::size_t(i)]->SetSprite(sprite);
        SetActive(stars[std::size_t(i)], i < count);
    }
    grid.Reposition();
}

std::string RobotHead::Health(const CharacterDetails& robot, const RobotStats& now) {
    const int full = int(std::ceil(now.health));
    return FormatText("{0} / {1}", robot.HealthFactor() > 0.99f ? full : robot.HealthLeft(now.health), full);
}

// The text has the robot's power in its team, and how much the opponent changes it. The change is calculated from
// rounded values, so that both numbers add up to the power in the fight.
std::string RobotHead::Power(const RobotStats& inTeam, const RobotStats& now) {
    const int value = int(std::ceil(inTeam.damage)), change = int(std::ceil(now.damage)) - value;
    std::string text = FormatText("{0}", value);
    return change ? FormatText("{0} {1}{2}", text, change > 0 ? "[00FF00]+" : "[FF0000]-", std::abs(change)) : text;
}
