#pragma once
#include "app/GameTypes.h"
#include "characters/CharacterTypes.h"
#include "engine/base/Event.h"
#include "save/KeptRecord.h"

class BoostBase;
enum class eCardTier : int;

// The achievements, told of by these events. They come with the quests; their saved state is kept as it is.
class AchivementManager : public KeptRecord {
public:
    void Initialize() {}
    void InitializeAchievementsHandlers() {}
    void CheckForAchievementUnlockAtGameLaunch() {}

    static Event<eGameMode> m_onEpisodeComplete;
    static Event<eCardTier, bool> m_OnSpecialDone;
    static Event<eRarity, int> m_OnCharOwnedForRarity, m_OnCharMaxedOut;
    static Event<const BoostBase&> m_BoostUsed;
    static Event<int> m_OnTourAccomplish, m_OnTour100Accomplish, m_OnSeasonAccomplish, m_OnSeason100Accomplish;
};
