#include <algorithm>

#include "engine/base/Log.h"
#include "player/items/PrizeWorth.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventMap.h"
#include "progression/events/ModeData.h"

// A harder difficulty never gives less money than an easier one. In events that aren't for alliances, the least worth
// of a prize also grows by a third with each difficulty. The maps of an alliance's battle groups are for different
// levels, so their prizes don't grow with the player's level. The alliance plays several of them a day.
static void RaisePrizes(EpisodeData& map, const EventData& event) {
    const bool isOfGroups = event.IsAllianceEventSet();
    const double more = event.mode == eGameMode::ALLIANCE_EVENT ? 0 : 1 / 3.0;
    const EpisodeDifficulty* easier = nullptr;
    double growth = 1;
    for (EpisodeDifficulty& difficulty : map.m_difficulty) {
        auto raise = [&](Reward EpisodeDifficulty::*which, double minutes, bool grows) {
            std::vector<RewardItem>& prize = (difficulty.*which).m_ItemList;
            for (RewardItem& item : prize) item = grows ? GrownPrize(item) : item;
            AddCashFor(prize, minutes * growth);
            if (!easier || prize.empty()) return;
            AddMoneyOf((easier->*which).m_ItemList, prize);
            if (grows) AddCashAbove((easier->*which).m_ItemList, prize);
        };
        raise(&EpisodeDifficulty::m_difficultyReward, PrizeMinutes::OfSession, !isOfGroups);
        raise(&EpisodeDifficulty::m_completionReward, PrizeMinutes::Small, !isOfGroups);
        raise(&EpisodeDifficulty::m_percentageCompletionReward, PrizeMinutes::Small, false);
        easier = &difficulty, growth += more;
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
    if (map) RaisePrizes(*map, event);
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
