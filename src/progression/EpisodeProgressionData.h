#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "fight/fighter/EnhancementData.h"
#include "progression/OpponentData.h"

class EpisodeData;
class EpisodeDifficulty;
class EpisodeNode;
class NodeFight;
class RewardItem;
enum class eDifficulty : int;
enum class eGameMode : int;

// The records in this file hold the player's progress on the map of an episode. The map itself is an EpisodeData.
// InitFromSO builds the records from it, and Load then reads the save.

class FightSaveData {
public:
    std::vector<OpponentSaveData> m_opponentDataList;
    Ptr<const NodeFight> m_fight;

    // Fills the list with the fight's opponents at full health.
    void CalculateOpponentStats(const NodeFight& fight, float multiplier = 1);
    // Restores full health and the original strength. A multiplier above 0 changes that strength, except in surprise
    // fights.
    void ResetOpponentData(const EpisodeData& episode, int difficulty, int node, int fight, float multiplierOverride);

    std::string Pack() const;
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text);
};

class NodeProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED;
    std::vector<FightSaveData> m_fightDataList;
    EnhancementData m_userChosenEnhancement;

    // In events and tours, this also fills missing rewards from the tables for the player's level.
    void InitFromSO(EpisodeData& episode, int difficulty, int node, eGameMode mode, int storyIndex = -1);
    void CalculateOpponentStats(const EpisodeNode& node, float multiplier);
    void ResetOpponentData(const EpisodeData& episode, int difficulty, int node, float multiplierOverride);
    void SetUserEnhancementChosen(const EnhancementData& choice) { m_userChosenEnhancement = choice; }
    void ResetUserEnhancementChosen() { m_userChosenEnhancement = {}; }

    std::string Pack() const;
    void Load(std::string_view text);
    void Saved(TextRecord::Fields& text, TextRecord::Part& fights, TextRecord::Part& choice);
    static int GetNodeId(std::string_view text);  // -1 if the text has no id
};

// The player's fights on a map. Where the map branches, the longest way ahead counts.
struct FightCount {
    int won = 0, all = 0;
};

class DifficultyProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED;
    std::vector<NodeProgressionData> m_nodes;
    int m_replayIterationIndex = 0;  // how often the player has finished the difficulty
    bool m_Completion100RwdGiven = false;
    float m_opponentMultiplier = 0;  // factor on the opponents' strength; 0: not calculated yet
    // Finished paths through a branching map. Each path has its nodes' ids, each followed by "67;".
    std::vector<std::string> m_TraversedNodePathsStr;
    std::string m_CurrentTraversingPath;
    std::vector<int> m_CapturedNodes;

    void InitFromSO(EpisodeData& episode, int difficulty, eGameMode mode, int storyIndex = -1);
    NodeProgressionData* GetNode(int index);  // null outside the list
    int NodesCount() const { return int(m_nodes.size()); }
    int StartNode() const { return starts_.back(); }
    int NodesCaptured() const { return int(m_CapturedNodes.size()); }
    int NodesWon() const;  // number of nodes that the player has passed, even if the map isn't finished
    FightCount CountFights(const EpisodeDifficulty& map) const;
    std::vector<RewardItem> GetRewardBoxItems(int nodeIndex, const EpisodeData& episode) const;
    int GetRewardBoxCount(int nodeIndex, const EpisodeData& episode) const;
    bool IsAllNodesCaptured() const { return NodesCaptured() >= NodesCount(); }
    // The player has begun the map and not finished it.
    bool IsBegun() const { return m_status == eStatus::ACTIVE || !m_CurrentTraversingPath.empty(); }
    bool WasFinished() const { return m_replayIterationIndex > 0; }

    void UpdateCurrentPath(int id);
    void UpdateTraversedNode();  // records the current path as finished
    void CountRun();  // counts that the map was finished; the next time, the opponents' strength is calculated anew
    void AddNodesCaptured(std::string_view path);
    static std::vector<int> GetNodeListFromString(std::string_view path);
    std::vector<int> GetTraversedPathNodeList() const;
    void UpdateStatusInvalidNodes(const std::vector<int>& nodes);
    void ResetOpponentData(const EpisodeData& episode, int difficulty, float multiplierOverride);
    void ResetDifficultyProgression();

    std::string Pack(int currentNode) const;
    void Load(std::string_view text, int difficulty, const EpisodeData& episode, bool isCurrent);
    void Saved(TextRecord::Fields& text, TextRecord::Part& nodes, TextRecord::Part& path, TextRecord::Part& paths,
               TextRecord::Part& captured);

private:
    std::vector<int> starts_{0};
    eStatus StatusAtFirst(int node) const;
    void LoadNodes(std::string_view text, const EpisodeData& episode, bool isCurrent);
    void RestorePath(int difficulty, const EpisodeData& episode);
};

class EpisodeProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED, m_statusPrev = eStatus::LOCKED;
    std::vector<DifficultyProgressionData> m_difficultyProgressionData;
    eDifficulty m_currentDifficulty{};

    void SetStatus(eStatus status) { m_statusPrev = std::exchange(m_status, status); }
    void InitFromSO(EpisodeData& episode, eGameMode mode, int storyIndex = -1);
    static void FollowLevel(EpisodeData& episode, eGameMode mode, int storyIndex = -1);
    DifficultyProgressionData* GetDifficulty(int index);  // null outside the list
    bool HasMap() const;
    bool WasFinished() const;        // the player has finished the episode on at least one difficulty
    float GetProgressTotal() const;  // share of the nodes won, even if the map isn't finished
    bool IsAllNodesCaptured() const;

    std::string Pack(int difficulty, eGameMode mode, int currentNode) const;
    // Loads into the records that InitFromSO has built.
    void Load(std::string_view text, eGameMode mode, int storyIndex, const EpisodeData& episode);
    void Saved(TextRecord::Fields& text, int& difficulty, TextRecord::Part& difficulties);
};
