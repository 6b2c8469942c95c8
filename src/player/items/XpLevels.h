#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Fields.h"
#include "player/items/RewardItem.h"

enum class eGameMode : int;

// What it takes to leave an account level.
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
    std::int64_t m_CurrentXp = 0;  // within the level
    int m_CurrentXpLevel = 1;
    std::int64_t m_CurrentTotalXp = 0;
    std::vector<XpValues> XpCurveBaseData;
    std::vector<eGameMode> levelUpModes;     // opened, and not announced yet
    std::vector<RewardItem> levelUpRewards;  // given since the last snapshot

    // The last snapshot: the level-up popup tells what has happened since. -1: there is none.
    int previousXpLevel = -1;
    std::int64_t previousXp = -1;

    void Initialize();           // after loading
    void AddXp(int xpVal);       // the one way to gain experience: levels, their rewards, and the modes that they open
    void CacheXpLevelUp();       // takes a snapshot
    void CacheXpBeforeFight() {  // a level-up that waits to be told stays
        if (!GetXpLevelUp()) CacheXpLevelUp();
    }
    bool GetXpLevelUp() const { return previousXpLevel >= 0 && previousXpLevel < m_CurrentXpLevel; }

    static int OfPlayer();                   // the level of the player of this run
    static int UnlockLevel(eGameMode mode);  // of versus, live events and alliances; 0: always open
    // What has opened once stays open, also when a later plan asks for more.
    static bool IsModeOpen(eGameMode mode);
    int GetCurrentXpLevel() const { return m_CurrentXpLevel; }
    std::int64_t GetTotalXp(int level, std::int64_t xp) const;  // on the way there: what this level takes is to come
    std::int64_t GetNextXpLevel() const;                        // what this level takes
    float GetCurrentXpFactor() const;                           // the part of it that is done
    std::int64_t GetXpRequired(int levelFrom, int levelTo) const;
    std::int64_t GetXpLimit(int level) const;  // 0 for a level without a next one
    int GetXpLevelMax() const;

    SAVED(m_CurrentXp, m_CurrentXpLevel, m_CurrentTotalXp)
    std::string Pack() const;
    void LoadData(std::string_view data);

private:
    const XpValues* EntryOf(int level) const;
    std::vector<RewardItem> RaiseLevels();  // as far as the experience goes; gives what the new levels give
    void OpenModes(int levelBefore);
    void TellService() const;  // the player's public numbers
};
