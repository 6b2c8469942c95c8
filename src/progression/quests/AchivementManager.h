#pragma once
#include <cstddef>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "player/AchievementEvents.h"

class AchivementBase;
enum class eAchievementCounts;

// Counts what the player does for achievements. For each one that is reached, it shows a banner and puts gold into the
// inbox.
class AchivementManager : public engine::Tracked, public AchievementEvents, public OneARun<AchivementManager> {
public:
    AchivementManager();
    ~AchivementManager();

    void Initialize();
    void InitializeAchievementsHandlers();  // starts to count; the save must have been read
    // Counts what the player owns already, and gives gold that is still owed.
    void CheckForAchievementUnlockAtGameLaunch();
    void ReportProgressAtGameEnd();  // completes achievements about special moves, which wait for the end of the fight

    engine::Json Pack() const;
    void LoadData(const engine::Json& saved);

    std::vector<AchivementBase> m_achListWithProgress;  // in the order of the configuration

    using List = std::vector<const AchivementBase*>;
    List GetAchievements(bool withFiveStars, bool withSixStars) const;  // in the order of the screen
    static List GetNearest(const List& list, std::size_t count);  // the next level of each kind, nearest goals first

private:
    void Count(eAchievementCounts what, eRarity rarity, int count);  // `count`: the player's total by now
    void CountOneMore(eAchievementCounts what);
    template <class Change>
    void ChangeCounts(eAchievementCounts what, eRarity rarity, Change change);
    void CompleteIfReached(AchivementBase& achievement);
    void AddRewardsToInbox(AchivementBase& achievement);
};
