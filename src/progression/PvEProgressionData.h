#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/GameTypes.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"

class EventData;
class RwdData;

// The player's way through the map of one live event. The event owns it, and must have read its map before InitFromSO.
class PvEProgressionData : public MapProgress {
public:
    explicit PvEProgressionData(EventData& event) : _eventData(event) { m_currentDifficultyIndex = -1; }

    std::string m_id;
    eStatus m_status = eStatus::LOCKED;
    std::vector<EpisodeProgressionData> m_episodes;  // one, once the map has been read
    int m_currentEpisodeIndex = 0;
    // His streaks over all events stand in EventCommonData; these are only kept.
    int m_currentWinStreak = 0, m_highestWinStreak = 0, m_currentLosingStreak = 0, m_highestLosingStreak = 0;
    std::string m_titleOfferItem;  // the offer before the title fight, as text
    int difficultyCostData = 0;    // bit i: the way into difficulty i has been paid

    void InitFromSO();  // from the event's map; then Load
    std::string Pack() const;
    virtual void Load(std::string_view data);

    // --- where the player stands
    eGameMode Mode() const override { return eGameMode::PVE_EVENT; }
    Ptr<EpisodeData> GetCurrentEpisode() const override;
    std::string Title() const override;  // the event's
    using MapProgress::GetDifficultyData;
    DifficultyProgressionData* GetDifficultyData(int difficulty) override;
    const DifficultyProgressionData* GetDifficultyData(int difficulty) const;
    eStatus GetDifficultyStatus(int difficulty) const;
    bool IsUnderWay() const { return GetDifficultyStatus(m_currentDifficultyIndex) == eStatus::ACTIVE; }
    bool IsCompleted() const;  // no difficulty may be played again
    Streaks GetStreaks() override;
    const EntryEligibilty* EntryRules() const override;
    int TeamPlaces() const override;
    virtual std::int64_t TimeRemaining() const;          // until nobody fights on this map any more, in seconds
    virtual bool EndsWhenLost() const { return false; }  // whoever loses a fight begins anew
    virtual bool HasLostRun() const { return false; }    // so by the last one
    virtual void FollowOthers() {}                       // past whom they have beaten, on a map that players share
    virtual void UpdateSharedHealth() {}                 // on whom they fight together
    virtual double PointsOfFight(bool isWon);            // the last one, for the event's board

    // --- entering a difficulty: it begins anew, unless he is in the middle of it
    virtual void EnterDifficulty(int difficulty);
    void UpdateDifficultyCost(int difficulty) { difficultyCostData |= 1 << difficulty; }  // it has been paid
    // Whoever has paid for a harder one has paid for the easier ones, too.
    bool IsDifficultyDebited(int difficulty) const { return difficultyCostData >> difficulty != 0; }

    // --- after a fight, or a node without one. The end of a difficulty leaves the player where he is.
    bool FinishNode() override { return HandlePvEModeProgression(); }
    bool HandlePvEModeProgression();
    void SaveProgress() override;
    void FollowLevel() override;
    void ResetProgression() override;

    // --- playing a difficulty again: its opponents may grow with each time
    virtual float CalculateOpponentMultiplier(int difficulty) const;  // -1 without the difficulty
    int GetCompletions(int difficulty) const;
    int ReplayMax(int difficulty) const;
    int GetTotalCompletions() const;
    bool HasEndPrize(int difficulty) const;                  // for reaching its end once more
    bool GetCompletionRewardsClaimed(int difficulty) const;  // for having seen every node

protected:
    virtual std::string EndPrizeText() const;  // told with its prize
    EventData& _eventData;
    // Closes the current node and opens what follows; false at the end of the difficulty.
    bool PassNode();
    void ResetDifficulty(DifficultyProgressionData& map);
    float OpponentMultiplierNow(int difficulty) override;  // 1 where they don't grow

private:
    void CalculateOpponentStats();
    std::vector<int> OpenNextNodes(const EpisodeNode& node, DifficultyProgressionData& map) const;  // which ones
    void HandleEpisodeCompletion(DifficultyProgressionData& map);
    void HandleDifficultyReward(const DifficultyProgressionData& map);
    void HandleCompletionReward(DifficultyProgressionData& map);
    bool MayBePlayedAgain(const DifficultyProgressionData& map) const;
    void ReopenDifficulties();
    void ResetTitleFight(int difficulty);  // to a plain fight
};

// A chain of fights in one go. Each gives the reward of its number, once; a lost one ends the run, and the next begins
// with the first fight.
class ChainProgressionData : public PvEProgressionData {
public:
    using PvEProgressionData::PvEProgressionData;

    static const RwdData* RewardOf(const EventData& event, int fight);  // from 0 on; null where there is none
    bool HasWon(int fight) const;                                       // in this run or in an earlier one

    bool FinishNode() override;
    void ResetWinStreak() override;
    bool EndsWhenLost() const override { return true; }
    bool HasLostRun() const override { return hasLostRun_; }
    void EnterDifficulty(int difficulty) override;

private:
    bool hasLostRun_ = false;
};
