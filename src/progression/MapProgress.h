#pragma once
#include <string>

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

// The player's place on a map, and what follows from it: which node he stands on, which he may enter, what opens when
// one is done, and what is left of the opponents. The story, live events and ladders each have one; screens and fights
// ask the one that is played (PlayedMap::Progress) and need not know the mode.
class MapProgress {
public:
    int m_currentDifficultyIndex = 0, m_currentNodeIndex = 0;

    virtual ~MapProgress() = default;
    virtual eGameMode Mode() const = 0;
    virtual std::string Title() const;                                         // of the map; empty without one
    virtual Ptr<EpisodeData> GetCurrentEpisode() const = 0;                    // the map; none without one
    virtual DifficultyProgressionData* GetDifficultyData(int difficulty) = 0;  // the record of it; null where none is
    DifficultyProgressionData* GetDifficultyData() { return GetDifficultyData(m_currentDifficultyIndex); }
    EpisodeNode* GetCurrentNode() const;

    // After a won fight, or a node without one: closes the node, gives its rewards and opens what follows. True while
    // the difficulty goes on.
    virtual bool FinishNode() = 0;
    virtual void ResetWinStreak();  // after a lost one
    virtual void SaveDamageDuringFight(double) {
    }  // in a fight: the health that its first opponent has left, should it never end
    virtual void ResetProgression() = 0;  // the player leaves the difficulty, which begins anew
    virtual void SaveProgress() = 0;      // with the player's next save
    virtual void FollowLevel() {}         // what fights pay by the player's level is that of the one he has now
    virtual const EntryEligibilty* EntryRules() const { return nullptr; }  // which robots may fight here; null: all
    virtual int TeamPlaces() const { return 0; }  // how many go there together; 0: as many as his team has places

    // By how much the opponents of a difficulty are stronger than written. That is settled when the player first looks
    // at the map, and stays so until he has beaten them all: what a card says is what he meets.
    virtual float OpponentMultiplier(int difficulty);
    float OpponentMultiplier() { return OpponentMultiplier(m_currentDifficultyIndex); }

    // The player's fights in this mode, one after the other.
    struct Streaks {
        int &wins, &highestWins, &losses, &highestLosses;
    };
    virtual Streaks GetStreaks() = 0;

    bool SetNodeActive(int node);  // the player is there; where ways part, the others close
    bool GetNodeActive(int node);
    bool GetNodePlayable(int node);
    bool IsNodeBeaten(int node);
    bool MayChooseEnhancement(int node);  // one that it offers: he has not fought there with any yet
    void KeepChosenEnhancement();    // of the current node, once he fights: it holds until the difficulty begins anew
    void RecallChosenEnhancement();  // for another try
    void SetBranchNodeActiveStatus(int from, int to);  // the ways not taken are closed
    void SetOpponentHealthAfterFight(int difficulty, int node, int fight, int opponent, float health);
    int GetOpponentHealth(int node, int fight, int opponent);
    float GetActiveBeltMultiplier() const;  // of what a won fight gives
    int TargetDifficulty() const;           // whose rewards and strength count: a map may name another one; -1 without
    RewardItem ShardsOfWin(int difficulty = -1) const;  // for the mode's loot case; -1: the one that is played
    PartTaken PaidPart() const { return paidPart_; }    // of the opponent, by the last win
    int PaidShards(int difficulty = -1) const;          // by it
    virtual PartTaken PartLeft(const NodeFight&) const { return {}; }  // that a win there would pay for
    // A map is over: whom it has hurt is whole there again, also who has made room for others.
    static void RepairRobots(eGameMode mode);

protected:
    virtual float OpponentMultiplierNow(int) { return 1; }  // for the player as he is now
    // To its end. Whoever waits there or on another difficulty has his strength anew, unless he is being fought.
    void CountRun(DifficultyProgressionData& finished);

    // What a step on the map gives. A fight's results show what the fight gives; of anything else the player is told
    // when he is back in the menu.
    void WinBelt();                            // in a title fight
    void HandleNodeReward();                   // of the current node
    void PayForDamage(PartTaken part);         // to the opponent of the current node, in a lost fight
    void PayNothing() { paidPart_ = {0, 0}; }  // others have won there
    int NodeOf(const NodeFight& fight) const;  // of the current difficulty; -1 for none
    void HandleRewardBoxRewards(int node, const DifficultyProgressionData& difficulty);  // gathered up to there
    static void Give(const Reward& reward, float multiplier = 1);
    static void Tell(const Reward& reward, std::string title, const char* info, const char* more = nullptr);
    static void TellText(const Reward& reward, std::string title, const std::string& text);
    const char* NewsOfRobots() const;  // at the end of the map: null when none of them is hurt
    void RepairRobots() const { RepairRobots(Mode()); }
    static void FreeRobots(eGameMode mode);  // that are engaged in it

private:
    PartTaken paidPart_;
    void SettleOpponents();
    NodeProgressionData* GetNodeData(int node);  // of the current difficulty; null outside
};
