#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/CharacterTypes.h"
#include "core/GameTypes.h"
#include "progression/MapEvents.h"
#include "progression/MapProgress.h"
#include "progression/SeasonData.h"
#include "robots/SquadInfo.h"

// The robots among which the player chooses the season's rival, and the reward for beating each of them.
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

class StoryModeProgressionData : public MapProgress {
public:
    static StoryModeProgressionData* Of(int storyIndex);  // null if there is no such story
    static StoryModeProgressionData* Current();

    int m_id = 0;
    eStatus m_status = eStatus::LOCKED, m_statusPrev = eStatus::LOCKED;
    std::vector<SeasonProgressionData> m_seasonProgressionData;
    int m_currentSeasonIndex = 0, m_currentEpisodeIndex = 0;
    int m_prevSeasonIndex = 0, m_prevEpisodeIndex = 0, m_prevDifficultyIndex = 0;
    int m_currentWinStreak = 0, m_highestWinStreak = 0, m_currentLosingStreak = 0, m_highestLosingStreak = 0;
    int m_secondaryProgressionShards = 0;
    int m_totalEpisodesPlayed = 0;
    eCharacterNames m_currentRivalCharacter = eCharacterNames::None;
    eRarity m_currentRivalRarity = eRarity::NONE;
    int m_currentSeasonLength = 0;  // number of episodes
    StoryModeRivalCacheData m_currentRivalData;
    bool m_Completion100RwdGiven = false, m_CompletionRwdGiven = false;

    void SetStatus(eStatus status) { m_statusPrev = std::exchange(m_status, status); }
    void InitFromSO(int storyIndex);
    std::string Pack(int storyIndex) const;
    void Load(std::string_view data, int storyIndex);
    void Saved(TextRecord::Fields& text, TextRecord::Part& seasons, TextRecord::Part& rivals);

    eGameMode Mode() const override { return eGameMode::STORY_MODE; }
    float OpponentMultiplierAt(int season, int episode, int difficulty);  // for any map, even if the player isn't on it
    Ptr<EpisodeData> GetCurrentEpisode() const override;
    // The player has finished all written seasons, so new ones are generated.
    bool IsDynamicEpisodeGenerationStarted() const;
    bool CurrentRivalCharacterValid() const;
    bool CurrentRivalChoiceValid() const;
    eStatus GetSeasonStatus(int season) const;
    eStatus GetEpisodeStatus(int season, int episode) const;
    eStatus GetNodeStatus(int storyIndex, int season, int episode, int difficulty, int node);
    SeasonProgressionData* GetSeasonData(int season);  // below 0: the current season; null if there is none
    EpisodeProgressionData* GetEpisodeData(int season, int episode);
    DifficultyProgressionData* GetDifficultyData(int season, int episode, int difficulty);
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;  // of the current episode
    bool GetDifficultyRewardsClaimed(int season, int episode, int difficulty);
    bool GetDifficultyCompleteRewardsClaimed(int season, int episode, int difficulty);
    bool IsFinished(int season, int episode);  // the episode is finished, and the player hasn't begun it again
    bool IsAllNodesCaptured() const;
    bool IsSeasonOver();
    bool WaitsForSeason();   // the season is over, and the next one is still locked
    bool EnterNextSeason();  // false if there is no next season, or if it is locked
    // In tours: unlocks each season that follows a finished one, if the player's level is enough.
    void OpenDueSeasons();
    float Completion() const;

    bool FinishNode() override { return HandleStoryModeProgression(); }
    bool HandleStoryModeProgression();
    void SaveProgress() override;
    void FollowLevel() override;
    Streaks GetStreaks() override {
        return {m_currentWinStreak, m_highestWinStreak, m_currentLosingStreak, m_highestLosingStreak};
    }

    // Gives the reward for finishing a difficulty, with each call. Rewards for all nodes of a map, for seasons and for
    // whole stories are given only once.
    void HandleDifficultyReward();
    void HandleEpisode100CompletionReward();
    void HandleSeason100CompletionReward();
    void HandleSeasonCompletionReward();
    void HandleStory100CompletionRewards();
    void HandleStoryCompletionRewards();

    // Enters an episode of a tour, even a finished one. If the player has begun a difficulty there, that one continues.
    void EnterEpisode(int season, int episode);
    // Enters a difficulty. In a tour, a finished one begins anew, with an ordinary fight in place of the title fight,
    // unless the player has already begun it again.
    void EnterDifficulty(int difficulty);
    void ResetProgression() override;

    void GenerateRivalsForNewSeason();
    // Sets the season's rival if there is none yet: the candidate at `index`, whom the player or the game has chosen. A
    // wrong index gives the robot UNIT_K7R.
    void AssignRivalForNewSeason(int index, bool isChosen = false);
    void AssignRandomRivalForNewSeason();
    SquadInfo GetRivalChoice(int index) const;
    bool GetIsRivalID(eCharacterNames id) const;  // before the player has chosen, true for every candidate
    const Reward* GetRivalRewardForID(eCharacterNames id) const { return m_currentRivalData.GetReward(id); }
    // The rating for which opponents are generated: that of the player's best robots, but at least what the player's
    // level asks for.
    static float GetRatingToMeet();
    static eRarity GetMaxRarityForOpponent(eDifficulty difficulty);

    void GenerateNewSeason();
    void LoadNewEpisode(bool isLastOfSeason, bool isFirstOfSeason);
    Ptr<EpisodeData> GenerateEpisodeUsingTemplate(bool isLastOfSeason, bool isFirstOfSeason);
    float CalculateDifficultyPercentage() const;  // grows with the player's level, ratings and finished episodes
    // How far the boss's rating is above GetRatingToMeet().
    float CalculateDifficultyMultiplier(eDifficulty difficulty) const;
    // `said` holds the lines of dialogue that the episode has used already.
    static void AssignNarrationData(NodeFight& fight, int node, bool isLastOfSeason, bool isFirstOfSeason,
                                    std::vector<std::string>& said);

private:
    int story_ = -1;
    KeptPieces kept_;  // saved seasons that this version of the game doesn't have

    float OpponentMultiplierNow(int difficulty) override;
    float GrowthForPlayer(int season, int episode, int difficulty);
    // Rating of the strongest opponent in the previous episode; 0 if there is none.
    float StrongestOpponentBefore(int season, int episode, int difficulty);

    Ptr<SeasonData> GetSeason() const;
    void ShowSeason() const;  // writes the current season into MapPosition
    void GiveOnce(MapEnd end, const Reward& reward, std::string title, const std::string& text, bool& given);
    void AfterLoading();

    bool IsReplay(int season, int episode, int difficulty) const;
    void ArrangeReplay(int season, int episode);
    void ArrangeReplays();

    bool OpenNextNode();
    int UnlockNextNodeForDefaultStory();
    int UnlockNextNodeNormalExtendedStory();
    bool UnlockNextNodeBranchingExtendedStory();
    void HandleCurrentActiveNodes();
    void RecordFinishedPath(DifficultyProgressionData& difficulty);
    void EndEpisode(bool countsAsAchievement);
    void OpenNextEpisode();
    void OpenNextExtendedEpisode();
    void ResumeRun();
    void BeginRun(DifficultyProgressionData& map);
    void BeginNextSeason();
    void KeepDifficultyValid();

    void PlaceRival(const Reward* reward);
    void TakeAwayRival(int difficulty, SquadInfo other);
    void ReplaceOpponent(int episode, int difficulty, int node, SquadInfo robot, int fight = 0, int index = 0);
    std::string ChooseTemplate(bool isFirstOfSeason) const;
};
