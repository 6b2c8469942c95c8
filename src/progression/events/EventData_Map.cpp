#include <algorithm>

#include "engine/base/Log.h"
#include "player/items/PrizeWorth.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"

// Each difficulty is worth one more minute of play than the one before it. The maps of an alliance's battle groups are
// for different levels, so their prizes don't grow. The alliance plays several of them a day.
static void RaisePrizes(EpisodeData& map, bool isOfGroups) {
    int minutesMore = 0;
    for (EpisodeDifficulty& difficulty : map.m_difficulty) {
        Reward &forEnd = difficulty.m_difficultyReward, &forAllPlaces = difficulty.m_completionReward;
        for (Reward* reward : {&forEnd, &forAllPlaces})
            for (RewardItem& item : reward->m_ItemList) item = isOfGroups ? item : GrownPrize(item);
        AddCashFor(forEnd.m_ItemList, PrizeMinutes::OfSession + minutesMore);
        AddCashFor(forAllPlaces.m_ItemList, PrizeMinutes::Small + minutesMore);
        AddCashFor(difficulty.m_percentageCompletionReward.m_ItemList, PrizeMinutes::Small);
        if (!isOfGroups) ++minutesMore;
    }
}

// The event's settings have the name of the map's file, or the map itself as text.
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
    if (map) RaisePrizes(*map, event.IsAllianceEventSet());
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

// A map sets its own prices. The price in the event's settings is for events without a map, and for events of alliances
// whose map sets none. In events of alliances, the player pays only once.
int EventData::EntryPrice(int difficulty) const {
    if (!modeData || modeData->costType == eCurrency::None || !IsEligibleForCostDebit(difficulty)) return 0;
    const int own = std::max(0, OwnPrice(*this, difficulty));
    if (mode == eGameMode::ALLIANCE_EVENT) return IsPaidOnce ? 0 : own > 0 ? own : std::max(0, modeData->Cost());
    return m_episodeData ? own : modeData->Cost();
}
