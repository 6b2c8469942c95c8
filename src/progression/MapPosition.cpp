#include "progression/MapPosition.h"

#include "app/GameManager.h"
#include "characters/GameParts.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/events/EventData.h"
#include "save/PlayerProgressionData.h"

namespace {

bool InStory() {
    eGameMode mode = GameParts::Mode();
    return mode == eGameMode::STORY_MODE || mode == eGameMode::NONE;
}

GameManager* Game() { return GameManager::Instance.Get(); }

// None outside of live events.
Ptr<EventData> LiveEvent() {
    if (!Game()) return {};
    return GameParts::Mode() == eGameMode::PVE_EVENT ? Game()->m_PvEEvent : Game()->m_AllianceEvent;
}

StoryModeProgressionData* Story() { return StoryModeProgressionData::Current(); }

}  // namespace

namespace MapPosition {

Ptr<EpisodeData> Episode() {
    if (InStory()) return Story() ? Story()->GetCurrentEpisode() : Ptr<EpisodeData>();
    if (auto event = LiveEvent()) return event->m_episodeData;
    return Game() ? Game()->m_currentEpisode : Ptr<EpisodeData>();
}

int Difficulty() {
    if (InStory()) return Story() ? Story()->m_currentDifficultyIndex : 0;
    auto event = LiveEvent();
    return event ? std::max(0, event->m_currentDifficultyIndex) : 0;
}

int NodeIndex() {
    if (InStory()) return Story() ? Story()->m_currentNodeIndex : 0;
    auto event = LiveEvent();
    return event ? std::max(0, event->m_currentNodeIndex) : 0;
}

int FightIndex() { return Game() ? Game()->m_currentFightIndex : 0; }

EpisodeNode* NodeAt(int node) {
    auto episode = Episode();
    return episode ? episode->GetNode(Difficulty(), node) : nullptr;
}

float OpponentMultiplier() { return 1; }

}  // namespace MapPosition
