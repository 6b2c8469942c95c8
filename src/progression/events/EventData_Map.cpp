#include <algorithm>

#include "engine/base/Log.h"
#include "player/items/RewardTables.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"

static void GrowPrizes(EpisodeDifficulty& difficulty) {
    for (Reward* reward : {&difficulty.m_difficultyReward, &difficulty.m_completionReward})
        for (RewardItem& item : reward->m_ItemList) item = GrownPrize(item);
}

// The plan has the name of the map's file, or the map itself as text.
Ptr<EpisodeData> ReadMapOf(const EventData& event) {
    Ptr<EpisodeData> map;
    if (event.missionData.find(';') == event.missionData.npos) {
        map = EpisodeData::FromAsset(event.missionData);
    } else {
        map = Make<EpisodeData>();
        const bool isOfGroups = event.IsAllianceEventSet();
        Result<void> read = isOfGroups ? map->LoadBattleGroups(event.missionData) : map->Load(event.missionData);
        if (!read) return Log::Error("Events", "the map of {}: {}", event.LeagueID(), read.Error()), nullptr;
        map->Init();
    }
    if (map && !event.IsAllianceEventSet()) std::ranges::for_each(map->m_difficulty, GrowPrizes);
    if (map && !event.nodeLinkData.empty()) {
        map->m_nodeLinkData = event.nodeLinkData;
        if (map->LoadNodeLinkData()) map->m_IsBranchNode = true;
    }
    return map;
}

static int OwnPrice(const EventData& event, int difficulty) {
    bool isThere = event.m_episodeData && event.m_episodeData->IsDifficultyValid(difficulty);
    return isThere ? event.m_episodeData->GetDifficulty(difficulty).m_entyCost_Override : -1;
}

bool EventData::IsEligibleForCostDebit(int difficulty) const {
    if (!IsPaidOnce) return true;
    switch (m_episodeData ? m_episodeData->m_costDebitFrequencey : eCostDebitFrequencey::ONCE_PER_EVENT) {
        case eCostDebitFrequencey::EVERY_ENTRY_DIFFICULTY:
            return true;
        case eCostDebitFrequencey::ONCE_PER_DIFFICULTY:
            return OwnPrice(*this, difficulty) > 0 && m_PvEMode && !m_PvEMode->IsDifficultyDebited(difficulty);
        default:
            return false;
    }
}

// A map sets its own prices. The price in the plan is for events without a map, and for events of alliances whose map
// sets none. These are paid once.
int EventData::EntryPrice(int difficulty) const {
    if (!modeData || modeData->costType == eCurrency::None || !IsEligibleForCostDebit(difficulty)) return 0;
    const int own = std::max(0, OwnPrice(*this, difficulty));
    if (mode == eGameMode::ALLIANCE_EVENT) return IsPaidOnce ? 0 : own > 0 ? own : std::max(0, modeData->Cost());
    return m_episodeData ? own : modeData->Cost();
}
