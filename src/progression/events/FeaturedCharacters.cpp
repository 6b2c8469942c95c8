#include "progression/events/FeaturedCharacters.h"

#include <algorithm>

#include "core/CharacterTypes.h"
#include "engine/base/Json.h"

static bool IsStar(SquadInfo star, SquadInfo robot) {
    return star.ID == robot.ID && (star.Rarity == eRarity::NONE || star.Rarity == robot.Rarity);
}

// If a robot is named twice, its first entry counts.
bool CharacterBonus::Contains(SquadInfo robot) const {
    auto star = std::ranges::find(robots, robot.ID, &SquadInfo::ID);
    return star != robots.end() && IsStar(*star, robot);
}

FeaturedCharacters::FeaturedCharacters(const Json& plan) : FeatureName(plan["feature"].Text()) {
    for (const Json& entry : plan["characterBonus"].Items()) {
        CharacterBonus bonus{entry["bonusPoint"].Int(), {}};
        for (const Json& star : entry["headLiners"].Items()) {
            auto id = ParseEnum(star["char"].Text(), eCharacterNames::None);
            if (id != eCharacterNames::None)
                bonus.robots.emplace_back(id, ParseEnum(star["rarity"].Text(), eRarity::NONE));
        }
        if (!bonus.robots.empty()) featureBonusLst.push_back(std::move(bonus));
    }
}

bool FeaturedCharacters::Contains(SquadInfo robot) const {
    return std::ranges::any_of(featureBonusLst, [&](auto& bonus) { return bonus.Contains(robot); });
}

// If several entries name a robot, it gets the points of each.
int FeaturedCharacters::BonusOf(const std::vector<SquadInfo>& team) const {
    int sum = 0;
    for (const CharacterBonus& bonus : featureBonusLst)
        for (SquadInfo star : bonus.robots)
            sum +=
                bonus.BonusPoint * int(std::ranges::count_if(team, [=](auto& robot) { return IsStar(star, robot); }));
    return sum;
}
