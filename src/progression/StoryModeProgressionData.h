#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "characters/SquadInfo.h"
#include "engine/base/Event.h"
#include "progression/SeasonData.h"

class EpisodeNode;

// The robots that offer themselves as the season's rival, and what beating each of them gives.
class StoryModeRivalCacheData {
public:
    std::vector<SquadInfo> Choices;
    std::vector<Reward> Rewards;

    void Init(const std::vector<eCharacterNames>& ids, eRarity rarity);
    static Reward InitReward(eCharacterNames id);
    bool Find(eCharacterNames id) const;
    const Reward* GetReward(eCharacterNames id) const;  // null when there is none
    const Reward* GetReward(int index) const;
    std::string Pack(int storyIndex) const;
    static StoryModeRivalCacheData Load(std::string_view data);
};

// The player's way through one story: where he stands, how he got there, and what he was given.
class StoryModeProgressionData {
public:
    static StoryModeProgressionData* Of(int storyIndex);  // the player's; null when there is none
    static StoryModeProgressionData* Current();           // of the story that is played

    // For the screens: the node that has been closed, what a step of the story gave, and boxes with what was in them.
    static Event<int> OnNodeCompleted;
    static Event<const std::vector<RewardItem>&> OnRewardsEarned;
    static Event<const std::vector<RewardItem>&, const std::vector<RewardItem>&> OnRewardBoxesOpened;

    int m_id = 0;
    eStatus m_status = eStatus::LOCKED, m_statusPrev = eStatus::LOCKED;
    std::vector<SeasonProgressionData> m_seasonProgressionData;
    int m_currentSeasonIndex = 0, m_currentEpisodeIndex = 0, m_currentDifficultyIndex = 0, m_currentNodeIndex = 0;
    int m_prevSeasonIndex = 0, m_prevEpisodeIndex = 0, m_prevDifficultyIndex = 0;
    int m_currentWinStreak = 0, m_highestWinStreak = 0, m_currentLosingStreak = 0, m_highestLosingStreak = 0;
    int m_secondaryProgressionShards = 0;
    int m_totalEpisodesPlayed = 0;
    eCharacterNames m_currentRivalCharacter = eCharacterNames::None;
    eRarity m_currentRivalRarity = eRarity::NONE;
    int m_currentSeasonLength = 0;  // episodes
    StoryModeRivalCacheData m_currentRivalData;
    eCharacterNames m_prevRivalCharacter = eCharacterNames::None;
    Reward m_prevRivalReward;
    bool m_Completion100RwdGiven = false, m_CompletionRwdGiven = false;
    bool m_Completion100RwdGivenNow = false, m_CompletionRwdGivenNow = false;  // in this run; not stored
    bool m_bGeneratedEpisodeinFixedSeason = false;                             // an update has made the season longer

    void SetStatus(eStatus status) { m_statusPrev = std::exchange(m_status, status); }
    void InitFromSO(int storyIndex);
    std::string Pack(int storyIndex) const;  // each field followed by "33;"
    void Load(std::string_view data, int storyIndex);

    // --- where the player stands
    Ptr<EpisodeData> GetCurrentEpisode() const;  // of the story that this record belongs to; none without one
    EpisodeNode* GetCurrentNode() const;
    bool IsDynamicEpisodeGenerationStarted() const;  // behind the written seasons
    bool CurrentRivalCharacterValid() const;
    bool CurrentRivalChoiceValid() const;
    eStatus GetSeasonStatus(int season) const;
    eStatus GetEpisodeStatus(int season, int episode) const;
    eStatus GetNodeStatus(int storyIndex, int season, int episode, int difficulty, int node);
    SeasonProgressionData* GetSeasonData(int season);  // below 0 the current one; null outside the list
    EpisodeProgressionData* GetEpisodeData(int season, int episode);
    DifficultyProgressionData* GetDifficultyData(int season, int episode, int difficulty);
    DifficultyProgressionData* GetDifficultyData();  // the one that is played
    bool GetDifficultyRewardsClaimed(int season, int episode, int difficulty);
    bool GetDifficultyCompleteRewardsClaimed(int season, int episode, int difficulty);
    bool IsAllNodesCaptured() const;

    // --- after a won fight, or a node without one: closes the node, gives its rewards and opens what follows. True
    // while the episode goes on.
    bool HandleStoryModeProgression(bool fromNodeSelectScreen);
    void ResetWinStreak();  // after a lost one

    // --- the map of the current difficulty
    bool SetNodeActive(int node);  // the player is there; where ways part, the others close
    bool GetNodeActive(int node);
    bool GetNodePlayable(int node);
    void SetBranchNodeActiveStatus(int from, int to);  // the ways not taken are closed
    void SetOpponentHealthAfterFight(int difficulty, int node, int fight, int opponent, float health);
    int GetOpponentHealth(int node, int fight, int opponent);
    eAiBalanceInfo GetOpponentAIBehaviour(int node, int opponent) const;
    float GetOpponentAIDifficulty(int node, int opponent) const;  // -1 without such an opponent

    // --- rewards; the last four are given once
    void HandleNodeReward();
    void HandleDifficultyReward();
    void HandleRewardBoxRewards(int node, const DifficultyProgressionData& difficulty);
    void HandleEpisode100CompletionReward();
    void HandleSeason100CompletionReward();
    void HandleSeasonCompletionReward();
    void HandleStory100CompletionRewards();
    void HandleStoryCompletionRewards();
    float GetActiveBeltMultiplier() const;

    // --- starting over
    void ResetProgression_ForFtueReset();  // the default story from its first day
    void ResetAll();
    void ResetProgression();      // the difficulty that is played
    void ResetProgressionPrev();  // the one before
    static void ResetTitleFight(int storyIndex, int season, int episode, int difficulty);  // to a plain fight
    static EpisodeNode* GetEndNodeForTitleFight(int storyIndex, int season, int episode, int difficulty);

    // --- the season's rival
    void GenerateRivalsForNewSeason();  // three candidates
    // The player's choice for the season, once. The first candidate stands in for a wrong index.
    void AssignRivalForNewSeason(int index);
    void AssignRandomRivalForNewSeason();
    SquadInfo GetRivalChoice(int index) const;
    bool GetIsRivalID(eCharacterNames id) const;  // before the player has chosen, every candidate is
    const Reward* GetRivalRewardForID(eCharacterNames id) const { return m_currentRivalData.GetReward(id); }
    const Reward* GetPrevRivalReward() const;
    static eRarity GetMaxRarityForOpponent(eDifficulty difficulty);  // for the player's present strength
    std::string GetSeasonTitleOffer();

    // --- seasons without end, made from templates along a curve of difficulty
    void GenerateNewSeason();
    void LoadNewEpisode(bool isLastOfSeason, bool isFirstOfSeason);
    Ptr<EpisodeData> GenerateEpisodeUsingTemplate(bool isLastOfSeason, bool isFirstOfSeason);
    float CalculateDifficultyPercentage() const;                        // 0 for a new player, about 1 for a strong one
    float CalculateDifficultyMultiplier(eDifficulty difficulty) const;  // added to the player's rating
    static void InvalidBeltBonus();                                     // one running belt of the story is lost
    static void AssignNarrationData(NodeFight& fight, int node, bool isLastOfSeason, bool isFirstOfSeason);

private:
    int story_ = -1;  // the story that the record belongs to

    Ptr<SeasonData> GetSeason() const;                                      // that is played
    void ShowSeason() const;                                                // to the rest of the game
    Ptr<OpponentData> OpponentAt(int node, int fight, int opponent) const;  // none where there is none
    void AfterLoading();

    bool OpenNextNode();
    int UnlockNextNodeForDefaultStory();
    int UnlockNextNodeNormalExtendedStory();
    bool UnlockNextNodeBranchingExtendedStory();
    void HandleCurrentActiveNodes();
    void RecordWay(DifficultyProgressionData& difficulty);
    void EndEpisode(bool countsAsAchievement);
    void OpenNextEpisode();
    void OpenNextExtendedEpisode();
    void BeginNextSeason();
    void KeepDifficultyValid();

    void PlaceRival(const Reward* reward);
};
