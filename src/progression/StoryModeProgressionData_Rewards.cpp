#include "config/Localization.h"
#include "core/GameTypes.h"
#include "player/AccountLevel.h"
#include "player/AchievementEvents.h"
#include "player/items/BeltBonus.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/RewardTables.h"
#include "progression/EpisodeData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/StoryRecords.h"

namespace {

template <class F>
int CountInExtendedStories(F count) {
    int total = 0;
    const StoryRecords* player = StoryRecords::Instance;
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

std::string AllBeaten() { return Localize("k_UI_EVENT_REWARD_INFO"); }

// Tells what follows a finished season or tour. `what` is "SEASON" or "TOUR".
std::string TextAboutNext(std::string_view what, int story, int season) {
    auto tour = StoryModeManager::Instance().GetStory(story);
    if (!tour || !tour->GetSeason(season)) return Localize(fmt::format("k_STORY_LAST_{}", what));
    int level = StoryModeManager::Instance().LevelOf(story, season);
    bool isOpen = AccountLevel::OfPlayer() >= level;
    return Localize(fmt::format("k_STORY_NEXT_{}{}", what, isOpen ? "" : "_AT"), level);
}

}  // namespace

void StoryModeProgressionData::GiveOnce(MapEnd end, const Reward& reward, std::string title, const std::string& text,
                                        bool& given) {
    if (given || reward.m_ItemList.empty()) return;
    given = true;
    Give(reward);
    TellText(reward, std::move(title), text);
    MapEvents::OnEndReached(*this, end, reward.m_ItemList);
}

static std::string EpisodeComplete(int story, int season, int episode) {
    if (std::string name = fmt::format("k_STORY_SEASON_EX_EPISODE_{}_{}_{}", story, season, episode);
        story >= 0 && Localization::Has(name))
        return Localize("k_EVENT_COMPLETE_EPISODE", Localize(name));
    return Localize("k_STORY_COMPLETE_EPISODE", season + 1, episode + 1);
}

void StoryModeProgressionData::HandleDifficultyReward() {
    Reward reward = GetCurrentEpisode()->GetDifficulty(m_currentDifficultyIndex).m_difficultyReward;
    Give(reward);
    bool endsSeason = story_ < 0 && m_currentEpisodeIndex == m_currentSeasonLength - 1;
    const auto last = GetCurrentNode()->GetOpponent(0, 0);  // null if the map ends without a fight
    const bool isRivalBeaten = endsSeason && last && last->m_eName == m_currentRivalCharacter;
    const Reward* rival = isRivalBeaten ? GetRivalRewardForID(m_currentRivalCharacter) : nullptr;
    if (rival) reward.RemoveReward(*rival);
    const auto* next = GetEpisodeData(m_currentSeasonIndex, m_currentEpisodeIndex + 1);
    // On a tour, the next episode may be open already, because the player has finished this one on another difficulty.
    bool opensNext = story_ < 0 || (next && next->m_status == eStatus::LOCKED);
    Tell(reward,
         endsSeason ? Localize("k_STORY_COMPLETE_SEASON", m_currentSeasonIndex + 1)
                    : EpisodeComplete(story_, m_currentSeasonIndex, m_currentEpisodeIndex),
         opensNext ? "k_UI_EPISODE_REWARD_INFO" : "k_UI_LAST_EPISODE_REWARD_INFO", NewsOfRobots());
    if (rival) Tell(*rival, Localize("k_STORY_SEASON_RIVAL_REWARDS"), "k_STORY_RIVAL_BEATEN");
    MapEvents::OnEndReached(*this, endsSeason ? MapEnd::Season : MapEnd::Episode, reward.CertainItems());
}

void StoryModeProgressionData::HandleEpisode100CompletionReward() {
    DifficultyProgressionData& map = *GetDifficultyData();
    GiveOnce(MapEnd::EpisodeAll, GetCurrentEpisode()->GetDifficulty(m_currentDifficultyIndex).m_completionReward,
             Localize("k_POP_EPISODE_REWARDS_COMPLETION_TITLE"), AllBeaten(), map.m_Completion100RwdGiven);
}

void StoryModeProgressionData::HandleSeason100CompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(MapEnd::SeasonAll, GetSeason()->m_completionReward100, Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE"),
             AllBeaten(), season.m_Completion100RwdGiven);
    AchievementEvents::m_OnSeason100Accomplish(CountSeasons(&SeasonProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleSeasonCompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(MapEnd::Season, GetSeason()->m_completionReward,
             Localize("k_STORY_COMPLETE_SEASON", m_currentSeasonIndex + 1),
             TextAboutNext("SEASON", story_, m_currentSeasonIndex + 1), season.m_CompletionRwdGiven);
    AchievementEvents::m_OnSeasonAccomplish(CountSeasons(&SeasonProgressionData::m_CompletionRwdGiven));
}

void StoryModeProgressionData::HandleStory100CompletionRewards() {
    GiveOnce(MapEnd::StoryAll, StoryModeManager::Instance().GetStory(story_)->m_completionReward100,
             Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE_TOUR", story_ + 1), AllBeaten(), m_Completion100RwdGiven);
    AchievementEvents::m_OnTour100Accomplish(CountStories(&StoryModeProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleStoryCompletionRewards() {
    GiveOnce(MapEnd::Story, StoryModeManager::Instance().GetStory(story_)->m_completionReward,
             Localize("k_STORY_COMPLETE_TOUR", story_ + 1), TextAboutNext("TOUR", story_ + 1, 0), m_CompletionRwdGiven);
    AchievementEvents::m_OnTourAccomplish(CountStories(&StoryModeProgressionData::m_CompletionRwdGiven));
}
