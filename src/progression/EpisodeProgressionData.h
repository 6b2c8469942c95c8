#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "fight/fighter/EnhancementData.h"
#include "progression/OpponentData.h"

class EpisodeData;
class EpisodeNode;
class NodeFight;
enum class eDifficulty : int;
enum class eGameMode : int;

// What the player has done on the map of an episode. The map itself is an EpisodeData; owners build these records from
// it with InitFromSO and then load what was saved.

// The opponents of one fight, as they are for this player, and whether anybody may meet them.
class FightSaveData {
public:
    std::vector<OpponentSaveData> m_opponentDataList;
    Ptr<const NodeFight> m_fight;  // the map's own, which knows the latter

    void CalculateOpponentStats(const NodeFight& fight, float multiplier = 1);  // whole, and that much stronger
    // In full health again; a multiplier above 0 scales them.
    void ResetOpponentData(const EpisodeData& episode, int difficulty, int node, int fight, float multiplierOverride);

    std::string Pack() const;
    void Load(std::string_view text);
};

// Who has fought here for his alliance, and with what success, all its members have to know: that stands in their
// shared records (WarPlace, SharedOpponent).
class NodeProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED;
    std::vector<FightSaveData> m_fightDataList;
    EnhancementData m_userChosenEnhancement;

    // Also gives the map the prizes that it leaves to the tables of the player's level.
    void InitFromSO(EpisodeData& episode, int difficulty, int node, eGameMode mode, int storyIndex = -1);
    void CalculateOpponentStats(const EpisodeNode& node, float multiplier);
    void ResetOpponentData(const EpisodeData& episode, int difficulty, int node, float multiplierOverride);
    void SetUserEnhancementChosen(const EnhancementData& choice) { m_userChosenEnhancement = choice; }
    void ResetUserEnhancementChosen() { m_userChosenEnhancement = {}; }

    std::string Pack() const;
    void Load(std::string_view text);
    static int GetNodeId(std::string_view text);  // -1 when it has none
};

class DifficultyProgressionData {
public:
    int m_id = 0;
    eStatus m_status = eStatus::LOCKED;
    std::vector<NodeProgressionData> m_nodes;
    int m_replayIterationIndex = 0;  // how often it has been finished
    bool m_Completion100RwdGiven = false;
    float m_opponentMultiplier = 0;  // 0: not settled yet
    // Ways through a branching map: "0", "2" and "5", each followed by "67;".
    std::vector<std::string> m_TraversedNodePathsStr;
    std::string m_CurrentTraversingPath;
    std::vector<int> m_CapturedNodes;

    void InitFromSO(EpisodeData& episode, int difficulty, eGameMode mode, int storyIndex = -1);
    NodeProgressionData* GetNode(int index);  // null outside the list
    int NodesCount() const { return int(m_nodes.size()); }
    int StartNode() const { return starts_.back(); }
    int NodesCaptured() const { return int(m_CapturedNodes.size()); }
    int NodesWon() const;  // also on the way that isn't finished yet
    bool IsAllNodesCaptured() const { return NodesCaptured() >= NodesCount(); }
    bool IsBegun() const { return m_status == eStatus::ACTIVE || !m_CurrentTraversingPath.empty(); }  // and paid
    bool WasFinished() const { return m_replayIterationIndex > 0; }

    void UpdateCurrentPath(int id);
    void UpdateTraversedNode();  // the current path is finished
    void CountRun();             // to its end; the next one has opponents of its own strength
    void AddNodesCaptured(std::string_view path);
    static std::vector<int> GetNodeListFromString(std::string_view path);
    std::vector<int> GetTraversedPathNodeList() const;
    void UpdateStatusInvalidNodes(const std::vector<int>& nodes);
    void ResetOpponentData(const EpisodeData& episode, int difficulty, float multiplierOverride);
    void ResetDifficultyProgression();  // from its first node again

    std::string Pack(int currentNode) const;
    void Load(std::string_view text, int difficulty, const EpisodeData& episode, bool isCurrent);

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
    static void FollowLevel(EpisodeData& episode, eGameMode mode, int storyIndex = -1);  // its prizes do
    DifficultyProgressionData* GetDifficulty(int index);                                 // null outside the list
    bool HasMap() const;
    bool WasFinished() const;        // on any difficulty
    float GetProgressTotal() const;  // with the way that he is on: it would stay at nothing until its end
    bool IsAllNodesCaptured() const;

    std::string Pack(int difficulty, eGameMode mode, int currentNode) const;
    // Into records that InitFromSO has built.
    void Load(std::string_view text, eGameMode mode, int storyIndex, const EpisodeData& episode);
};
