#include "progression/MapPosition.h"

#include "alliance/war/AllianceWarManager.h"
#include "app/GameManager.h"
#include "characters/GameParts.h"
#include "progression/EpisodeData.h"
#include "progression/PvEProgressionData.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "save/PlayerProgressionData.h"

static GameManager* Game() { return GameManager::Instance.Get(); }

static MapProgress* ProgressOf(const Ptr<EventData>& event) { return event ? event->PvEModeData().Get() : nullptr; }

namespace MapPosition {

MapProgress* Progress() {
    switch (GameParts::Mode()) {
        case eGameMode::STORY_MODE:
        case eGameMode::NONE:
            return StoryModeProgressionData::Current();
        case eGameMode::PVE_EVENT:
            return Game() ? ProgressOf(Game()->m_PvEEvent) : nullptr;
        case eGameMode::PVP_RIVAL:
            return PlayerProgressionData::Instance ? PlayerProgressionData::Instance->m_pvpRivalMode.Get() : nullptr;
        case eGameMode::ALLIANCE_EVENT:
            return Game() ? ProgressOf(Game()->m_AllianceEvent) : nullptr;
        case eGameMode::ALLIANCE_WAR:
            return Game() ? &Game()->AllianceWarManager().MapData : nullptr;
        case eGameMode::ALLIANCE_DEFENSE:
            return Game() ? &Game()->AllianceWarManager().DefenseMap : nullptr;
        default:
            return nullptr;
    }
}

Ptr<EpisodeData> Episode() {
    if (const MapProgress* progress = Progress()) return progress->GetCurrentEpisode();
    return Game() ? Game()->m_currentEpisode : Ptr<EpisodeData>();
}

int Difficulty() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentDifficultyIndex) : 0;
}

int NodeIndex() {
    const MapProgress* progress = Progress();
    return progress ? std::max(0, progress->m_currentNodeIndex) : 0;
}

int FightIndex() { return Game() ? Game()->m_currentFightIndex : 0; }

EpisodeNode* NodeAt(int node) {
    auto episode = Episode();
    return episode ? episode->GetNode(Difficulty(), node) : nullptr;
}

const EntryEligibilty* EntryRules() {
    const MapProgress* progress = Progress();
    return progress ? progress->EntryRules() : nullptr;
}

float OpponentMultiplier() {
    const MapProgress* progress = Progress();
    return progress ? progress->OpponentMultiplier() : 1;
}

}  // namespace MapPosition
