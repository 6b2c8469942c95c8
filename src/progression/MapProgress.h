#pragma once
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"
#include "progression/PartTaken.h"

class DifficultyProgressionData;
class EntryEligibilty;
class EpisodeData;
class EpisodeNode;
class NodeProgressionData;
class Reward;
class NodeFight;
class RewardItem;
enum class eGameMode : int;

// The rewards for a win in two parts: the fight's own, and what a belt adds. XP is in the first part, even if a belt
// adds it.
struct PrizeParts {
    std::vector<RewardItem> own, ofBelt;
};

// The player's position on a map, and what follows from it: which nodes may be entered, and what is left of the
// opponents.
class MapProgress {
public:
    int m_currentDifficultyIndex = 0, m_currentNodeIndex = 0;

    virtual ~MapProgress() = default;
    virtual eGameMode Mode() const = 0;
    virtual std::string Title() const;                       // empty if the map has no title
    virtual Ptr<EpisodeData> GetCurrentEpisode() const = 0;  // null if there is no map
    // The player's progress on one difficulty of the map; null if there is none.
    virtual DifficultyProgressionData* GetDifficultyData(int difficulty) = 0;
    DifficultyProgressionData* GetDifficultyData() { return GetDifficultyData(m_currentDifficultyIndex); }
    EpisodeNode* GetCurrentNode() const;

    // Completes the node, gives its rewards and opens the next nodes. Returns false at the end of the difficulty.
    virtual bool FinishNode() = 0;
    virtual void ResetWinStreak();
    virtual void OnFirstBlow() {}
    // Saves the health that the first opponent has left during a fight, so that the damage counts even if the game is
    // closed.
    virtual void SaveDamageDuringFight(double) {}
    virtual void ResetProgression() = 0;  // the player leaves the difficulty, which begins anew
    virtual void SaveProgress() = 0;
    virtual void FollowLevel() {}
    virtual const EntryEligibilty* EntryRules() const { return nullptr; }  // which robots may fight here; null: all
    virtual bool IsOver() const { return false; }                          // the player may not fight here now
    // Where players may use only a limited number of items: how many the player has used, by ItemUsage::Key. Null
    // elsewhere.
    virtual const OrderedMap<std::string, int>* ItemsUsed() const { return nullptr; }
    virtual void CountItems(const std::string& /*key*/, int) {}
    virtual int TeamPlaces() const { return 0; }  // how many robots enter together; 0: as many as the team has slots

    // Factor on the strength that the map gives its opponents. It is calculated when it is first needed, and then kept
    // until the player has finished the map.
    virtual float OpponentMultiplier(int difficulty);
    float OpponentMultiplier() { return OpponentMultiplier(m_currentDifficultyIndex); }

    struct Streaks {
        int &wins, &highestWins, &losses, &highestLosses;
    };
    virtual Streaks GetStreaks() = 0;

    bool SetNodeActive(int node);  // the player enters the node; the branches not taken are closed
    bool GetNodeActive(int node);
    bool GetNodePlayable(int node);
    bool IsNodeBeaten(int node);
    bool MayChooseEnhancement(int node);  // the node offers enhancements, and the player hasn't chosen one yet
    void KeepChosenEnhancement();
    void RecallChosenEnhancement();
    void SetBranchNodeActiveStatus(int from, int to);
    void SetOpponentHealthAfterFight(int difficulty, int node, int fight, int opponent, float health);
    int GetOpponentHealth(int node, int fight, int opponent);
    float GetActiveBeltMultiplier() const;  // factor by which the player's belts raise the reward for a won fight
    // The map's difficulty, which may differ from its index in the episode; -1 without a map.
    int TargetDifficulty() const;
    // The shards towards the mode's loot case that a win on this difficulty gives; -1: on the current difficulty.
    RewardItem ShardsOfWin(int difficulty = -1) const;
    // The part of the opponent's health that the latest won fight took. Other players may have taken the rest.
    PartTaken TakenPart() const { return takenPart_; }
    int PaidShards(int difficulty = -1) const;
    // The part of the opponent's health that a win would take. Other players may have taken the rest.
    virtual PartTaken PartLeft(const NodeFight&) const { return {}; }
    // The rewards that are certain after a win. A belt increases all of them but the shards.
    std::vector<RewardItem> PrizeOf(const NodeFight& fight) const {
        return PrizeOf(fight, PartLeft(fight).PaidIfWon());
    }
    std::vector<RewardItem> PrizeOf(const NodeFight& fight, PartTaken part) const;
    PrizeParts PrizeInParts(const NodeFight& fight, PartTaken part, int difficulty = -1) const;
    // The fight's own reward and what a belt adds, in one list.
    std::vector<RewardItem> PrizeWithBelt(const NodeFight& fight) const;
    // Repairs the robots whose damage belongs to this mode, also those outside its team, and lets them join other
    // teams.
    static void RepairRobots(eGameMode mode);

protected:
    virtual float OpponentMultiplierNow(int) { return 1; }
    // Counts that the map was finished. The next time, the opponents' strength is calculated anew.
    void CountRun(DifficultyProgressionData& finished);

    void WinBelt();                     // gives a belt if the player has won a title fight
    void HandleNodeReward();            // rewards the player for the current node and its fight, and counts the win
    void PayForDamage(PartTaken part);  // after a lost fight: rewards the damage to the current node's opponent
    // For an opponent that other players have beaten: this player gets no reward for it.
    void PayNothing() { takenPart_ = {0, 0}; }
    int NodeOf(const NodeFight& fight) const;  // node of this fight on the current difficulty; -1: none
    void HandleRewardBoxRewards(int node, const DifficultyProgressionData& difficulty);
    static void Give(const Reward& reward, float multiplier = 1);
    static void Tell(const Reward& reward, std::string title, const char* info, const char* more = nullptr);
    static void TellText(const Reward& reward, std::string title, const std::string& text);
    // Text key for the end of a map, about the repair of robots; null if none is damaged.
    const char* NewsOfRobots() const;
    void RepairRobots() const { RepairRobots(Mode()); }
    static void FreeRobots(eGameMode mode);

private:
    PartTaken takenPart_;
    void SettleOpponents();
    NodeProgressionData* GetNodeData(int node);  // record of a node on the current difficulty; null if there is none
};
