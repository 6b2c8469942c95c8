#pragma once
#include <string>
#include <vector>

#include "engine/base/JsonForward.h"
#include "robots/SquadInfo.h"

// Robots that give additional points, and how many each of them gives.
struct CharacterBonus {
    int BonusPoint = 0;
    std::vector<SquadInfo> robots;  // a rarity of NONE means any
    bool Contains(SquadInfo robot) const;
};

class FeaturedCharacters {
public:
    explicit FeaturedCharacters(const engine::Json& plan);

    std::string FeatureName;
    std::vector<CharacterBonus> featureBonusLst;
    bool IsValid() const { return !featureBonusLst.empty(); }
    bool Contains(SquadInfo robot) const;
    int BonusOf(const std::vector<SquadInfo>& team) const;
};
