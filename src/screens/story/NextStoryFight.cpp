#include "screens/story/NextStoryFight.h"

#include "core/GameTypes.h"
#include "player/TutorialProgressionData.h"
#include "progression/EpisodeData.h"
#include "progression/PlayedMap.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "robots/CharMasterCollection.h"
#include "save/PlayerSaveData.h"
#include "screens/liveevents/PanelMenuEpisodeSelect.h"
#include "screens/story/StoryTitles.h"

static int StoryIndex() { return StoryModeManager::Instance().m_storyIndex; }

NextStoryFight::NextStoryFight() : NextStoryFight(StoryModeProgressionData::Current()) {}
NextStoryFight::NextStoryFight(StoryModeProgressionData* story) : MapFight(story), story_(story) {}

std::string NextStoryFight::Title() const {
    if (!node_) return {};
    return StoryTitles::Episode(StoryIndex(), story_->m_currentSeasonIndex, story_->m_currentEpisodeIndex);
}

std::string NextStoryFight::Season() const {
    if (!story_) return "";
    std::string season = StoryTitles::Season(StoryIndex(), story_->m_currentSeasonIndex);
    bool isToldByButton = CanChangeDifficulty();
    return story_->m_currentDifficultyIndex > 0 && !isToldByButton ? season + ", " + Difficulty() : season;
}

Ptr<CharacterDetails> NextStoryFight::Rival() const {
    if (!story_ || !story_->CurrentRivalCharacterValid()) return {};
    // A placeholder if this version of the game doesn't know the rival.
    auto rival = CharMasterCollection::Instance().GetCharacter(story_->m_currentRivalCharacter,
                                                               story_->m_currentRivalRarity, true);
    PlayedMap::TellApart({rival}, eGameMode::STORY_MODE);
    return rival;
}

std::string NextStoryFight::Difficulty() const {
    return EpisodeDifficulty::GetDifficultyText(eDifficulty(story_ ? story_->m_currentDifficultyIndex : 0));
}

int NextStoryFight::OpenDifficulties() const {
    auto episode = story_->GetCurrentEpisode();
    int open = 0;
    while (open < episode->GetValidDifficultyCount() && PanelMenuEpisodeSelect::LockReason(*episode, open).empty())
        ++open;
    return open;
}

bool NextStoryFight::CanChangeDifficulty() const {
    if (!node_ || story_->m_currentNodeIndex > 0 || OpenDifficulties() < 2) return false;
    auto* difficulty = story_->GetDifficultyData();
    bool hasLearnt = PlayerProgressionData::Instance->m_tutorial->GetTutorialComplete(eTutorial::GAMEPLAY_3);
    return hasLearnt && difficulty && difficulty->m_status != eStatus::ACTIVE;
}

void NextStoryFight::ChangeDifficulty() {
    if (CanChangeDifficulty()) SetDifficulty((story_->m_currentDifficultyIndex + 1) % OpenDifficulties());
}

void NextStoryFight::SetDifficulty(int difficulty) {
    if (!CanChangeDifficulty() || difficulty < 0 || difficulty >= OpenDifficulties()) return;
    story_->EnterDifficulty(difficulty);
    PlayerSaveData::Changed(PlayerSaveData::STORY_MODE | PlayerSaveData::PROGRESSION);
    *this = {};
}
