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
class StoryModeProgressionData : public MapProgress {
public:
    static StoryModeProgressionData* Of(int storyIndex);  // the player's; null when there is none
    static StoryModeProgressionData* Current();           // of the story that is played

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
    int m_currentSeasonLength = 0;  // episodes
    StoryModeRivalCacheData m_currentRivalData;
    bool m_Completion100RwdGiven = false, m_CompletionRwdGiven = false;

    void SetStatus(eStatus status) { m_statusPrev = std::exchange(m_status, status); }
    void InitFromSO(int storyIndex);
    std::string Pack(int storyIndex) const;  // each field followed by "33;"
    void Load(std::string_view data, int storyIndex);

    // --- where the player stands
    eGameMode Mode() const override { return eGameMode::STORY_MODE; }
    float OpponentMultiplierAt(int season, int episode, int difficulty);  // also of one that isn't played
    Ptr<EpisodeData> GetCurrentEpisode() const override;
    bool IsDynamicEpisodeGenerationStarted() const;  // behind the written seasons
    bool CurrentRivalCharacterValid() const;
    bool CurrentRivalChoiceValid() const;
    eStatus GetSeasonStatus(int season) const;
    eStatus GetEpisodeStatus(int season, int episode) const;
    eStatus GetNodeStatus(int storyIndex, int season, int episode, int difficulty, int node);
    SeasonProgressionData* GetSeasonData(int season);  // below 0 the current one; null outside the list
    EpisodeProgressionData* GetEpisodeData(int season, int episode);
    DifficultyProgressionData* GetDifficultyData(int season, int episode, int difficulty);
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;  // of the current episode
    bool GetDifficultyRewardsClaimed(int season, int episode, int difficulty);
    bool GetDifficultyCompleteRewardsClaimed(int season, int episode, int difficulty);
    bool IsFinished(int season, int episode);  // and not begun anew
    bool IsAllNodesCaptured() const;
    bool IsSeasonOver();     // he is back at its first episode, and has begun none anew
    bool WaitsForSeason();   // that is over, and the next one isn't open yet
    bool EnterNextSeason();  // false: there is none, or his level isn't enough yet
    void OpenDueSeasons();   // of a tour: behind finished ones, at the player's level
    // The share of its nodes that he has seen, on all difficulties. Of a single season its episodes' cards tell.
    float Completion() const;

    // --- after a fight
    bool FinishNode() override { return HandleStoryModeProgression(); }
    bool HandleStoryModeProgression();
    void SaveProgress() override;
    void FollowLevel() override;
    Streaks GetStreaks() override {
        return {m_currentWinStreak, m_highestWinStreak, m_currentLosingStreak, m_highestLosingStreak};
    }

    // --- rewards; the last four are given once
    void HandleDifficultyReward();
    void HandleEpisode100CompletionReward();
    void HandleSeason100CompletionReward();
    void HandleSeasonCompletionReward();
    void HandleStory100CompletionRewards();
    void HandleStoryCompletionRewards();

    // --- starting over, and going on
    // Of a tour, as often as he likes: on the difficulty that he has left half way there, or on the one he plays now.
    void EnterEpisode(int season, int episode);
    void EnterDifficulty(int difficulty);  // a finished one begins anew, and its title has been won
    void ResetProgression() override;

    // --- the season's rival
    void GenerateRivalsForNewSeason();  // three candidates
    // For the season, once: as the player has chosen, or for one who has not. K7R stands in for a wrong index.
    void AssignRivalForNewSeason(int index, bool isChosen = false);
    void AssignRandomRivalForNewSeason();
    SquadInfo GetRivalChoice(int index) const;
    bool GetIsRivalID(eCharacterNames id) const;  // before the player has chosen, every candidate is
    const Reward* GetRivalRewardForID(eCharacterNames id) const { return m_currentRivalData.GetReward(id); }
    // What opponents are made for: the player's best robots, but no less than his level asks for. Who never makes one
    // stronger falls behind.
    static float GetRatingToMeet();
    static eRarity GetMaxRarityForOpponent(eDifficulty difficulty);

    // --- seasons without end, made from templates along a curve of difficulty
    void GenerateNewSeason();
    void LoadNewEpisode(bool isLastOfSeason, bool isFirstOfSeason);
    Ptr<EpisodeData> GenerateEpisodeUsingTemplate(bool isLastOfSeason, bool isFirstOfSeason);
    float CalculateDifficultyPercentage() const;                        // 0 for a new player, about 1 for a strong one
    float CalculateDifficultyMultiplier(eDifficulty difficulty) const;  // added to the player's rating
    // said: the lines of its episode so far, none of which comes again.
    static void AssignNarrationData(NodeFight& fight, int node, bool isLastOfSeason, bool isFirstOfSeason,
                                    std::vector<std::string>& said);

private:
    int story_ = -1;   // the story that the record belongs to
    KeptPieces kept_;  // of seasons

    float OpponentMultiplierNow(int difficulty) override;
    float GrowthForPlayer(int season, int episode, int difficulty);  // by how much its opponents are stronger now
    float StrongestOpponentBefore(int season, int episode,
                                  int difficulty);  // in the episode that leads there; 0 without one

    Ptr<SeasonData> GetSeason() const;  // that is played
    void ShowSeason() const;            // to the rest of the game
    void GiveOnce(MapEnd end, const Reward& reward, std::string title, const std::string& text, bool& given);
    void AfterLoading();

    // --- episodes of a tour that are played again
    bool IsReplay(int season, int episode, int difficulty) const;
    void ArrangeReplay(int season, int episode);
    void ArrangeReplays();  // after loading

    bool OpenNextNode();
    int UnlockNextNodeForDefaultStory();
    int UnlockNextNodeNormalExtendedStory();
    bool UnlockNextNodeBranchingExtendedStory();
    void HandleCurrentActiveNodes();
    void RecordFinishedPath(DifficultyProgressionData& difficulty);
    void EndEpisode(bool countsAsAchievement);
    void OpenNextEpisode();
    void OpenNextExtendedEpisode();
    void ResumeRun();  // in the current episode of a tour, if he has left it for another one
    void BeginRun(DifficultyProgressionData& map);
    void BeginNextSeason();
    void KeepDifficultyValid();

    void PlaceRival(const Reward* reward);
    void TakeAwayRival(int difficulty, SquadInfo other);
    void ReplaceOpponent(int episode, int difficulty, int node, SquadInfo robot, int fight = 0, int index = 0);
    std::string ChooseTemplate(bool isFirstOfSeason) const;  // the next episode is made from it
};
