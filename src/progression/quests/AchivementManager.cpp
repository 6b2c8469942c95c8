#include "progression/quests/AchivementManager.h"

Event<eGameMode> AchivementManager::m_onEpisodeComplete;
Event<eCardTier, bool> AchivementManager::m_OnSpecialDone;
Event<eRarity, int> AchivementManager::m_OnCharOwnedForRarity, AchivementManager::m_OnCharMaxedOut;
Event<const BoostBase&> AchivementManager::m_BoostUsed;
Event<int> AchivementManager::m_OnTourAccomplish, AchivementManager::m_OnTour100Accomplish,
    AchivementManager::m_OnSeasonAccomplish, AchivementManager::m_OnSeason100Accomplish;
