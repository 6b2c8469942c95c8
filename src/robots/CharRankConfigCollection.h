#pragma once
#include <vector>

#include "core/CharacterTypes.h"
#include "robots/CharacterRank.h"

// The levels of one rank, with numbers from which the list can be generated.
struct LevelUpConfig {
    int m_levelCount = 0;
    int m_upgradeXpStart = 0, m_upgradeXpIncrement = 0;
    float m_upgradeRatingInterpMin = 0, m_upgradeRatingInterpMax = 1;
    std::vector<CharacterLevel> m_levelList;
    FIELDS(m_levelCount, m_upgradeXpStart, m_upgradeXpIncrement, m_upgradeRatingInterpMin, m_upgradeRatingInterpMax,
           m_levelList)

    void AutoPopulateLevelsBasedOnMinMax();
};

struct RankConfig {
    LevelUpConfig m_levelUpConfig;
    std::vector<CharacterRankUp> m_rankUpReq;
    int m_rankUpCost = 0;
    FIELDS(m_levelUpConfig, m_rankUpReq, m_rankUpCost)
};

struct RarityRankConfig {
    eRarity m_rarity = eRarity::STAR_1;
    std::vector<RankConfig> m_ranks;
    FIELDS(m_rarity, m_ranks)
};

class CharRankConfigCollection {
public:
    static constexpr const char* AssetPath = "08_CharacterDataAssets/CharacterStar/RankConfigCollection";

    void Initialize();
    static CharRankConfigCollection& Instance();
    std::vector<CharacterRank> RanksOf(eRarity rarity) const;

    std::vector<RarityRankConfig> m_rankConfigs;
    FIELDS(m_rankConfigs)
};
