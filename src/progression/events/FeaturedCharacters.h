#pragma once
#include <string>
#include <vector>

#include "robots/SquadInfo.h"

namespace engine {
class Json;
}

// Robots that bring more points, each of them so many.
struct CharacterBonus {
    int BonusPoint = 0;
    std::vector<SquadInfo> robots;  // a rarity of NONE stands for any
    bool Contains(SquadInfo robot) const;
};

// The stars of an event or a season.
class FeaturedCharacters {
public:
    explicit FeaturedCharacters(const engine::Json& plan);

    std::string FeatureName;
    std::vector<CharacterBonus> featureBonusLst;
    bool IsValid() const { return !featureBonusLst.empty(); }
    bool Contains(SquadInfo robot) const;
    int BonusOf(const std::vector<SquadInfo>& team) const;  // for all of them together
};
