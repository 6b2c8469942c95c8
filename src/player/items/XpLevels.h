#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "player/AccountLevel.h"
#include "player/items/RewardItem.h"

struct XpValues {
    int m_xpLevel = 0;
    std::int64_t m_xpValue = 0;
    FIELDS(m_xpLevel, m_xpValue)
};

class PlayerXpLevel {
public:
    std::vector<XpValues> XpCurveBaseData;
    FIELDS(XpCurveBaseData)
    bool IsUsable() const { return !XpCurveBaseData.empty(); }
    void Load();
};

class XpLevels : public AccountLevel {
public:
    std::int64_t m_CurrentXp = 0;  // experience gained within the current level
    std::int64_t m_CurrentTotalXp = 0;
    std::vector<XpValues> XpCurveBaseData;
    std::vector<eGameMode> levelUpModes;     // modes that were unlocked but not announced yet
    std::vector<RewardItem> levelUpRewards;  // rewards for levels gained since the latest call of CacheXpLevelUp

    // What CacheXpLevelUp has stored, or -1. The level-up popup shows what has changed since then.
    int previousXpLevel = -1;
    std::int64_t previousXp = -1;

    void Initialize();
    void AddXp(int xpVal);  // also gives the rewards of new levels and unlocks modes
    void CacheXpLevelUp();
    // Changes nothing while a level-up hasn't been shown yet.
    void CacheXpBeforeFight() {
        if (!GetXpLevelUp()) CacheXpLevelUp();
    }
    bool GetXpLevelUp() const { return previousXpLevel >= 0 && previousXpLevel < m_CurrentXpLevel; }

    int GetCurrentXpLevel() const { return m_CurrentXpLevel; }
    std::int64_t GetTotalXp(int level, std::int64_t xp) const;  // experience that leads to this level, plus `xp`
    std::int64_t GetNextXpLevel() const;  // experience that leads from the current level to the next
    float GetCurrentXpFactor() const;     // progress within the level, from 0 to 1
    std::int64_t GetXpRequired(int levelFrom, int levelTo) const;
    // Experience that leads from this level to the next; 0 for the last level.
    std::int64_t GetXpLimit(int level) const;
    int GetXpLevelMax() const;

    FIELDS_SOME(m_CurrentXp, m_CurrentXpLevel, m_CurrentTotalXp)
    std::string Pack() const;
    void LoadData(std::string_view data);

private:
    const XpValues* EntryOf(int level) const;
    std::vector<RewardItem> RaiseLevels();
    void OpenModes(int levelBefore);
    void TellService() const;
};
