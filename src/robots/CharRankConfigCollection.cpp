#include "robots/CharRankConfigCollection.h"

#include "config/KeptFile.h"
#include "config/iCDNZuvioJSON.h"

void LevelUpConfig::AutoPopulateLevelsBasedOnMinMax() {
    m_levelList.clear();
    float step = m_levelCount > 1 ? (m_upgradeRatingInterpMax - m_upgradeRatingInterpMin) / float(m_levelCount - 1) : 0;
    for (int i = 0; i < m_levelCount; ++i)
        m_levelList.push_back({i + 1, i + 1 < m_levelCount ? m_upgradeXpStart + i * m_upgradeXpIncrement : 0,
                               m_upgradeRatingInterpMin + float(i) * step});
}

CharRankConfigCollection& CharRankConfigCollection::Instance() {
    static CharRankConfigCollection collection;
    static KeptFile kept;
    if (kept.IsOld()) collection.Initialize();
    return collection;
}

void CharRankConfigCollection::Initialize() {
    const std::string path = "CharacterFiles/CharRankConfigCollection.txt";
    m_rankConfigs.clear();
    iCDNZuvioJSON::ReadInto(path, *this, AssetPath);
    for (RarityRankConfig& rarity : m_rankConfigs)
        for (RankConfig& rank : rarity.m_ranks)
            if (rank.m_levelUpConfig.m_levelList.empty()) rank.m_levelUpConfig.AutoPopulateLevelsBasedOnMinMax();
}

std::vector<CharacterRank> CharRankConfigCollection::RanksOf(eRarity rarity) const {
    std::vector<CharacterRank> ranks;
    for (const RarityRankConfig& config : m_rankConfigs) {
        if (config.m_rarity != rarity) continue;
        for (const RankConfig& rank : config.m_ranks)
            ranks.push_back({rank.m_levelUpConfig.m_levelList, rank.m_rankUpReq, rank.m_rankUpCost});
        break;
    }
    return ranks;
}
