#pragma once
#include <cstddef>
#include <vector>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "player/AchievementEvents.h"

class AchivementBase;
enum class eAchievementCounts;
namespace engine {
class Json;
}

// The achievements: it hears what the player does, counts, and for each goal reached shows a banner and puts gold into
// his inbox. They are kept and shown by the game itself: a desktop has no service that would do it. So nobody signs
// in to one when the game starts, nothing is reported there, and the page of achievements opens without a connection.
class AchivementManager : public engine::Tracked, public AchievementEvents, public OneARun<AchivementManager> {
public:
    AchivementManager();
    ~AchivementManager();

    void Initialize();                             // reads which there are
    void InitializeAchievementsHandlers();         // from now on it hears: the save is read
    void CheckForAchievementUnlockAtGameLaunch();  // what the player owns already, and gold still owed to him
    void ReportProgressAtGameEnd();                // special moves count when the fight is over

    engine::Json Pack() const;
    void LoadData(const engine::Json& saved);

    std::vector<AchivementBase> m_achListWithProgress;  // in the order of the configuration

    using List = std::vector<const AchivementBase*>;
    List GetAchievements(bool withFiveStars, bool withSixStars) const;  // in the order of the screen
    static List GetNearest(const List& list, std::size_t count);  // of each kind the next level, nearest goals first

private:
    void Count(eAchievementCounts what, eRarity rarity, int count);  // that many by now
    void CountOneMore(eAchievementCounts what);
    template <class Change>
    void ChangeCounts(eAchievementCounts what, eRarity rarity, Change change);
    void CompleteIfReached(AchivementBase& achievement);
    void AddRewardsToInbox(AchivementBase& achievement);
};
