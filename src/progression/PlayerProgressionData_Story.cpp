#include "engine/base/Json.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"

void PlayerProgressionData::InitializeStoryMode() { m_storyMode->InitFromSO(-1); }

void PlayerProgressionData::InitializeStoryMode_Ext() {
    m_storyModeExt.clear();
    for (int i = 0; i < int(StoryModeManager::Instance().m_extendedStoryList.size()); ++i) {
        auto story = Make<StoryModeProgressionData>();
        AddExtendedStory(story);
        story->InitFromSO(i);
    }
}

void PlayerProgressionData::PackStories(engine::Json& saved) const {
    saved.Set("storyMode", m_storyMode->Pack(-1));
    saved.Set("storyModeExt", StoryModeManager::PackStoryExtended_Progression(m_storyModeExt));
    saved.Set("storyProgression", StoryModeManager::Instance().Pack());
}

void PlayerProgressionData::LoadStories(const engine::Json& saved) {
    StoryModeManager::Instance().Load(saved["storyProgression"].Text());
    if (saved.Has("storyMode")) {
        InitializeStoryMode();
        m_storyMode->Load(saved["storyMode"].Text(), -1);
    }
    m_storyModeExt.clear();  // tours that the save doesn't know start from the beginning
    StoryModeManager::LoadStoryExtended_Progression(m_storyModeExt, saved["storyModeExt"].Text());
}
