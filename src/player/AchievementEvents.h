#pragma once
#include "engine/base/Event.h"

class BoostBase;
enum class eGameMode : int;
enum class eRarity : int;

// What counts for achievements, besides the events of `QuestCallbackManager`.
struct AchievementEvents {
    static inline Event<eGameMode> m_onEpisodeComplete;
    static inline Event<eRarity, int> m_OnCharOwnedForRarity, m_OnCharMaxedOut;
    static inline Event<const BoostBase&> m_BoostUsed;
    static inline Event<int> m_OnTourAccomplish, m_OnTour100Accomplish, m_OnSeasonAccomplish, m_OnSeason100Accomplish;
};
