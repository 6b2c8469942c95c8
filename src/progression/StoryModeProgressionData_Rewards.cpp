#include "app/GameTypes.h"
#include "config/Localization.h"
#include "economy/BeltBonus.h"
#include "economy/RewardAnalyser.h"
#include "economy/RewardTables.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/quests/AchievementEvents.h"
#include "save/PlayerProgressionData.h"

// What the story gives: for each node, and once for whole episodes, seasons and stories.

namespace {

template <class F>
int CountInExtendedStories(F count) {
    int total = 0;
    const PlayerProgressionData* player = PlayerProgressionData::Instance;
    for (int i = 0; player && i < player->GetExtStoryCount(); ++i) total += int(count(*player->GetStoryModeData(i)));
    return total;
}

int CountSeasons(bool SeasonProgressionData::*flag) {
    return CountInExtendedStories([flag](const StoryModeProgressionData& story) {
        return std::ranges::count(story.m_seasonProgressionData, true, flag);
    });
}

int CountStories(bool StoryModeProgressionData::*flag) {
    return CountInExtendedStories([flag](const StoryModeProgressionData& story) { return story.*flag; });
}

}  // namespace

void StoryModeProgressionData::GiveOnce(MapEnd end, const Reward& reward, std::string title, bool& given) {
    if (given || reward.m_ItemList.empty()) return;
    given = true;
    Give(reward);
    bool isForAll = end == MapEnd::EpisodeAll || end == MapEnd::SeasonAll || end == MapEnd::StoryAll;
    Tell(reward, std::move(title), isForAll ? "k_UI_EVENT_REWARD_INFO" : "k_UI_EPISODE_REWARD_INFO");
    MapEvents::OnEndReached(*this, end, reward.m_ItemList);
}

// What the season's rival adds to its last episode is told apart.
void StoryModeProgressionData::HandleDifficultyReward() {
    Reward reward = GetCurrentEpisode()->GetDifficulty(m_currentDifficultyIndex).m_difficultyReward;
    Give(reward);
    bool endsSeason = story_ < 0 && m_currentEpisodeIndex == m_currentSeasonLength - 1;
    const Reward* rival = endsSeason ? GetRivalRewardForID(m_currentRivalCharacter) : nullptr;
    if (rival) reward.RemoveReward(*rival);
    Tell(reward,
         endsSeason ? Localize("k_STORY_COMPLETE_SEASON", m_currentSeasonIndex + 1)
                    : Localize("k_STORY_COMPLETE_EPISODE", m_currentSeasonIndex + 1, m_currentEpisodeIndex + 1),
         "k_UI_EPISODE_REWARD_INFO", NewsOfRobots());
    if (rival) Tell(*rival, Localize("k_STORY_SEASON_RIVAL_REWARDS"), "k_STORY_RIVAL_BEATEN");
    MapEvents::OnEndReached(*this, endsSeason ? MapEnd::Season : MapEnd::Episode, reward.CertainItems());
}

void StoryModeProgressionData::HandleEpisode100CompletionReward() {
    DifficultyProgressionData& map = *GetDifficultyData();
    GiveOnce(MapEnd::EpisodeAll, GetCurrentEpisode()->GetDifficulty(m_currentDifficultyIndex).m_completionReward,
             Localize("k_POP_EPISODE_REWARDS_COMPLETION_TITLE"), map.m_Completion100RwdGiven);
}

void StoryModeProgressionData::HandleSeason100CompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(MapEnd::SeasonAll, GetSeason()->m_completionReward100, Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE"),
             season.m_Completion100RwdGiven);
    AchievementEvents::m_OnSeason100Accomplish(CountSeasons(&SeasonProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleSeasonCompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(MapEnd::Season, GetSeason()->m_completionReward,
             Localize("k_STORY_COMPLETE_SEASON", m_currentSeasonIndex + 1), season.m_CompletionRwdGiven);
    AchievementEvents::m_OnSeasonAccomplish(CountSeasons(&SeasonProgressionData::m_CompletionRwdGiven));
}

void StoryModeProgressionData::HandleStory100CompletionRewards() {
    GiveOnce(MapEnd::StoryAll, StoryModeManager::Instance().GetStory(story_)->m_completionReward100,
             Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE_TOUR", story_ + 1), m_Completion100RwdGiven);
    AchievementEvents::m_OnTour100Accomplish(CountStories(&StoryModeProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleStoryCompletionRewards() {
    GiveOnce(MapEnd::Story, StoryModeManager::Instance().GetStory(story_)->m_completionReward,
             Localize("k_STORY_COMPLETE_TOUR", story_ + 1), m_CompletionRwdGiven);
    AchievementEvents::m_OnTourAccomplish(CountStories(&StoryModeProgressionData::m_CompletionRwdGiven));
}
