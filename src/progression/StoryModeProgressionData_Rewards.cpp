#include "app/GameTypes.h"
#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "economy/BeltBonus.h"
#include "economy/Gacha.h"
#include "economy/ItemInventory.h"
#include "economy/RewardAnalyser.h"
#include "economy/RewardTables.h"
#include "economy/Warehouse.h"
#include "progression/EpisodeData.h"
#include "progression/MapPosition.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "progression/quests/AchivementManager.h"
#include "save/PlayerData.h"
#include "save/PlayerProgressionData.h"

// What the story gives: for each node, and once for whole episodes, seasons and stories.

namespace {

void Give(const Reward& reward, float multiplier = 1) {
    if (reward.m_ItemList.empty()) return;
    RewardAnalyser::ProcessRewardList(reward.m_ItemList, multiplier, "REWARD_STORY");
    StoryModeProgressionData::OnRewardsEarned(reward.m_ItemList);
}

// The results of a fight show what the fight gives; of anything else the player is told when he is back in the menu.
void Tell(const Reward& reward, std::string title, const char* info) {
    std::vector<RewardItem> items;
    for (const RewardItem& item : reward.m_ItemList)
        if (item.IsCertain() && item.m_quantity > 0) items.push_back(item);
    if (!items.empty()) RewardAnalyser::CacheRewards(eGameMode::MAX, std::move(title), Localize(info), items);
}

void GiveOnce(const Reward& reward, std::string title, bool& given, bool& givenNow) {
    if (given || reward.m_ItemList.empty()) return;
    given = givenNow = true;
    Give(reward);
    Tell(reward, std::move(title), "k_UI_EPISODE_REWARD_INFO");
}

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

void StoryModeProgressionData::HandleNodeReward() {
    const EpisodeNode* node = GetCurrentNode();
    if (node->m_nodeType == eNodeType::REWARD_ONLY || node->m_nodeType == eNodeType::EMPTY_NODE) {
        Give(node->m_nodeReward);
        Tell(node->m_nodeReward, Localize("k_UI_NODE_REWARD_TITLE"), "k_UI_NODE_REWARD_INFO");
    }
    if (!node->HasFight()) return;
    m_highestWinStreak = std::max(m_highestWinStreak, ++m_currentWinStreak);
    m_currentLosingStreak = 0;
    if (PlayerData* player = GameParts::Player())
        player->m_PlayerInventory->m_ItemsInventory->AddGachaShards(
            GachaType::STORY_SHARDS,
            Gacha::GetFightRewardShards(eGameMode::STORY_MODE, eDifficulty(m_currentDifficultyIndex)));
    std::size_t fight = std::size_t(std::max(0, MapPosition::FightIndex()));
    if (fight >= node->m_nodeFightList.size()) return;
    const NodeFight& won = *node->m_nodeFightList[fight];
    Give(won.m_reward, GetActiveBeltMultiplier());
    const PlayerData* player = GameParts::Player();
    if (player && player->m_activeBeltBonusList->HasValidBelt(eGameMode::STORY_MODE)) Give(won.m_beltBonusReward);
}

float StoryModeProgressionData::GetActiveBeltMultiplier() const {
    PlayerData* player = GameParts::Player();
    return player ? player->m_activeBeltBonusList->GetMultiplier(eGameMode::STORY_MODE) : 1;
}

void StoryModeProgressionData::InvalidBeltBonus() {
    PlayerData* player = GameParts::Player();
    if (!player) return;
    auto& belts = player->m_activeBeltBonusList->m_beltBonusList;
    auto lost = std::ranges::find_if(
        belts, [](const BeltBonus& belt) { return belt.m_beltType == eBeltTypes::WC_Belt && belt.IsActive(); });
    if (lost != belts.end()) belts.erase(lost);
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
                    : Localize("k_STORY_COMPLETE_EPISODE", m_currentEpisodeIndex + 1),
         "k_UI_EPISODE_REWARD_INFO");
    if (rival) Tell(*rival, Localize("k_STORY_SEASON_RIVAL_REWARDS"), "k_STORY_RIVAL_BEATEN");
}

void StoryModeProgressionData::HandleRewardBoxRewards(int node, const DifficultyProgressionData& difficulty) {
    auto boxes = GetCurrentEpisode()->GetRewardBoxItems(node, m_currentDifficultyIndex, &difficulty);
    std::vector<RewardItem> contents;
    for (const RewardItem& box : boxes)
        for (RewardItem item :
             Warehouse::Instance().MyRewardBoxData->GetRewardOfTier(eRewardBoxTier(box.m_subType1), box.m_quantity)) {
            item.m_probability = 1;
            RewardAnalyser::ProcessRewardItem(item, 1, "REWARD_BOX");
            contents.push_back(std::move(item));
        }
    if (contents.empty()) return;
    RewardAnalyser::CacheRewards(eGameMode::MAX, Localize("k_POP_REWARDS_BOX_TITLE"), "", contents);
    OnRewardsEarned(contents);
    OnRewardBoxesOpened(boxes, contents);
}

void StoryModeProgressionData::HandleEpisode100CompletionReward() {
    DifficultyProgressionData& map = *GetDifficultyData();
    GiveOnce(GetCurrentEpisode()->GetDifficulty(m_currentDifficultyIndex).m_completionReward,
             Localize("k_POP_EPISODE_REWARDS_COMPLETION_TITLE"), map.m_Completion100RwdGiven,
             map.m_Completion100RwdGivenNow);
}

void StoryModeProgressionData::HandleSeason100CompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(GetSeason()->m_completionReward100, Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE"),
             season.m_Completion100RwdGiven, season.m_Completion100RwdGivenNow);
    AchivementManager::m_OnSeason100Accomplish(CountSeasons(&SeasonProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleSeasonCompletionReward() {
    SeasonProgressionData& season = *GetSeasonData(-1);
    GiveOnce(GetSeason()->m_completionReward, Localize("k_STORY_COMPLETE_SEASON", m_currentSeasonIndex + 1),
             season.m_CompletionRwdGiven, season.m_CompletionRwdGivenNow);
    AchivementManager::m_OnSeasonAccomplish(CountSeasons(&SeasonProgressionData::m_CompletionRwdGiven));
}

void StoryModeProgressionData::HandleStory100CompletionRewards() {
    GiveOnce(StoryModeManager::Instance().GetStory(story_)->m_completionReward100,
             Localize("k_POP_SEASON_REWARDS_COMPLETION_TITLE_TOUR", story_ + 1), m_Completion100RwdGiven,
             m_Completion100RwdGivenNow);
    AchivementManager::m_OnTour100Accomplish(CountStories(&StoryModeProgressionData::m_Completion100RwdGiven));
}

void StoryModeProgressionData::HandleStoryCompletionRewards() {
    GiveOnce(StoryModeManager::Instance().GetStory(story_)->m_completionReward,
             Localize("k_STORY_COMPLETE_TOUR", story_ + 1), m_CompletionRwdGiven, m_CompletionRwdGivenNow);
    AchivementManager::m_OnTourAccomplish(CountStories(&StoryModeProgressionData::m_CompletionRwdGiven));
}
