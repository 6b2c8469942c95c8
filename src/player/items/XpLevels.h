#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Fields.h"
#include "player/items/RewardItem.h"

enum class eGameMode : int;

// The experience that leads from an account level to the next one.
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

// The player's account level and experience.
class XpLevels {
public:
    std::int64_t m_CurrentXp = 0;  // experience gained within the current level
    int m_CurrentXpLevel = 1;
    std::int64_t m_CurrentTotalXp = 0;
    std::vector<XpValues> XpCurveBaseData;
    std::vector<eGameMode> levelUpModes;     // unlocked but not announced yet
    std::vector<RewardItem> levelUpRewards;  // rewards since the last snapshot

    // The last snapshot. The level-up popup shows what has changed since then. -1: there is none.
    int previousXpLevel = -1;
    std::int64_t previousXp = -1;

    void Initialize();      // call it after loading
    void AddXp(int xpVal);  // the only way to gain experience; also gives the rewards of new levels and unlocks modes
    void CacheXpLevelUp();  // takes a snapshot
    void CacheXpBeforeFight() {  // keeps the old snapshot while a level-up hasn't been shown yet
        if (!GetXpLevelUp()) CacheXpLevelUp();
    }
    bool GetXpLevelUp() const { return previousXpLevel >= 0 && previousXpLevel < m_CurrentXpLevel; }

    static int OfPlayer();  // the level of the current player
    // Level that unlocks versus (PVP_EVENT), live events (PVE_EVENT) or alliances (ALLIANCE_EVENT); 0 for other modes.
    static int UnlockLevel(eGameMode mode);
    // A mode stays open once it was unlocked, even if the developers raise the required level. They can still switch
    // alliances off.
    static bool IsModeOpen(eGameMode mode);
    int GetCurrentXpLevel() const { return m_CurrentXpLevel; }
    std::int64_t GetTotalXp(int level, std::int64_t xp) const;  // experience that leads to this level, plus `xp`
    std::int64_t GetNextXpLevel() const;                        // experience that the current level takes
    float GetCurrentXpFactor() const;                           // progress within the level, from 0 to 1
    std::int64_t GetXpRequired(int levelFrom, int levelTo) const;
    std::int64_t GetXpLimit(int level) const;  // experience that this level takes; 0 for the last level
    int GetXpLevelMax() const;

    FIELDS_SOME(m_CurrentXp, m_CurrentXpLevel, m_CurrentTotalXp)
    std::string Pack() const;
    void LoadData(std::string_view data);

private:
    const XpValues* EntryOf(int level) const;
    std::vector<RewardItem> RaiseLevels();  // raises the level as far as the experience goes, and returns the rewards
    void OpenModes(int levelBefore);
    void TellService() const;  // sends level and experience to the player's public profile
};
