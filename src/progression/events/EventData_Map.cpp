// What the way into an event costs. Where there is a map, each difficulty has a price of its own, or none.
#include <algorithm>

#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"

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

int EventData::EntryPrice(int difficulty) const {
    if (!modeData || modeData->costType == eCurrency::None || !IsEligibleForCostDebit(difficulty)) return 0;
    return m_episodeData ? std::max(0, OwnPrice(*this, difficulty)) : modeData->Cost();
}
