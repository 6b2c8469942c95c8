#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/GameTypes.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"

class EventData;
class RewardItem;
class RwdData;

// The player's progress on the map of one live event.
class PvEProgressionData : public MapProgress {
public:
    explicit PvEProgressionData(EventData& event) : _eventData(event) { m_currentDifficultyIndex = -1; }

    std::string m_id;
    eStatus m_status = eStatus::LOCKED;
    std::vector<EpisodeProgressionData> m_episodes;  // holds a single episode
    int m_currentEpisodeIndex = 0;
    // Used only without EventCommonData, which has the streaks over all events.
    int m_currentWinStreak = 0, m_highestWinStreak = 0, m_currentLosingStreak = 0, m_highestLosingStreak = 0;
    std::string m_titleOfferItem;  // store offer before the title fight, as packed text
    int difficultyCostData = 0;    // bit i: entry to difficulty i has been paid

    void InitFromSO();  // builds the records from the event's map; comes before Load
    std::string Pack() const;
    virtual void Load(std::string_view data);
    void Saved(TextRecord::Fields& text, TextRecord::Part& episodes);

    eGameMode Mode() const override { return eGameMode::PVE_EVENT; }
    Ptr<EpisodeData> GetCurrentEpisode() const override;
    std::string Title() const override;
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    const DifficultyProgressionData* GetDifficultyData(int difficulty) const;
    eStatus GetDifficultyStatus(int difficulty) const;
    bool IsUnderWay() const { return GetDifficultyStatus(m_currentDifficultyIndex) == eStatus::ACTIVE; }
    bool IsCompleted() const;
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;
    int TeamPlaces() const override;
    virtual std::int64_t TimeRemaining() const;          // seconds until the map closes
    virtual bool EndsWhenLost() const { return false; }  // a lost fight sends the player back to the first fight
    // The player has lost the latest fight, and is back at the first one.
    virtual bool HasLostRun() const { return false; }
    virtual void FollowOthers() {}        // on a map that players share: follows what the other players have done
    virtual void UpdateSharedHealth() {}  // updates the health of opponents that several players fight together
    // The most that a member can win in a set of an alliance event; empty for other events.
    virtual std::vector<RewardItem> BestRewards() const;
    virtual double PointsOfFight(bool isWon);  // points that the latest fight gives for the event's leaderboard

    virtual void EnterDifficulty(int difficulty);
    void UpdateDifficultyCost(int difficulty) { difficultyCostData |= 1 << difficulty; }
    // Paying for a difficulty also pays for the easier ones.
    bool IsDifficultyDebited(int difficulty) const { return difficultyCostData >> difficulty != 0; }

    // At the end of a difficulty, the player stays at its final node.
    bool FinishNode() override { return HandlePvEModeProgression(); }
    bool HandlePvEModeProgression();
    void SaveProgress() override;
    void FollowLevel() override;
    void ResetProgression() override;

    virtual float CalculateOpponentMultiplier(int difficulty) const;
    int GetCompletions(int difficulty) const;
    int ReplayMax(int difficulty) const;
    int GetTotalCompletions() const;
    bool HasEndPrize(int difficulty) const;  // finishing the map once more would earn the reward at its end
    bool GetCompletionRewardsClaimed(int difficulty) const;

protected:
    virtual std::string EndPrizeText() const;
    EventData& _eventData;
    bool PassNode();
    void ResetDifficulty(DifficultyProgressionData& map);
    float OpponentMultiplierNow(int difficulty) override;

private:
    void CalculateOpponentStats();
    // Opens the nodes that follow `node`, and returns them.
    std::vector<int> OpenNextNodes(const EpisodeNode& node, DifficultyProgressionData& map) const;
    void HandleEpisodeCompletion(DifficultyProgressionData& map);
    void HandleDifficultyReward(const DifficultyProgressionData& map);
    void HandleCompletionReward(DifficultyProgressionData& map);
    bool MayBePlayedAgain(const DifficultyProgressionData& map) const;
    void ReopenDifficulties();
    void ResetTitleFight(int difficulty);
};

// An event that is a chain of fights. A fight may have a reward of its own, which is given once. After a lost fight,
// the player begins again with the first one.
class ChainProgressionData : public PvEProgressionData {
public:
    using PvEProgressionData::PvEProgressionData;

    // `fight` counts from 0; null if that fight has no reward.
    static const RwdData* RewardOf(const EventData& event, int fight);
    bool HasWon(int fight) const;  // whether the player has won this fight at any time during the event

    bool FinishNode() override;
    void ResetWinStreak() override;
    bool EndsWhenLost() const override { return true; }
    bool HasLostRun() const override { return hasLostRun_; }
    void EnterDifficulty(int difficulty) override;

private:
    bool hasLostRun_ = false;
};
