#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Result.h"
#include "progression/EpisodeNode.h"

enum class eArenaType : int;
enum class eDifficulty : int;
enum class eShowType : int;

struct ScorePointData {
    int MatchPoints = 0, CompletionPoints = 0;
    FIELDS(MatchPoints, CompletionPoints)
};

// The map of one difficulty of an episode.
class EpisodeDifficulty {
public:
    int m_id = 0;
    std::vector<Ptr<EpisodeNode>> Nodes;
    Reward m_difficultyReward, m_completionReward;  // for reaching the end; for having passed every node
    int m_targetRating = -1;                        // rating of the team for which the map is made
    int m_RecommendedUserCount = 10;                // on an alliance's map: how many members should play it
    float m_diffMultiplier = 1;
    int m_traversalCost_Override = -1;  // energy for a node that sets none itself; below 0: as in the episode
    int m_entyCost_Override = -1;       // price for entering the map, in money; below 1: the map sets none
    eMatchGenderWarningType m_warningType = eMatchGenderWarningType::NONE;
    EntryEligibilty m_EntryEligibilty;
    DynamicAbility m_dynamicAbility;
    std::string m_DiffBG;
    Reward m_conquerorReward, m_percentageCompletionReward;
    ScorePointData m_ScorePointData;
    eDifficulty m_targetDifficulty = eDifficulty(13);
    FIELDS_SOME(m_id, Nodes, m_difficultyReward, m_completionReward, m_targetRating, m_RecommendedUserCount,
                m_diffMultiplier, m_traversalCost_Override, m_entyCost_Override, m_warningType, m_EntryEligibilty,
                m_dynamicAbility, m_DiffBG, m_conquerorReward, m_percentageCompletionReward, m_ScorePointData,
                m_targetDifficulty)

    void Init(const std::string& episodeName, eDifficulty difficulty);
    bool IsValid() const { return !Nodes.empty(); }
    EpisodeNode* GetNode(int index) const;  // null outside the list
    EpisodeNode* GetLastFight() const;
    eDifficulty GetTargetDifficulty(eDifficulty difficulty) const;
    int GetTotalFights() const;
    struct Fights {
        int fewest = 0, most = 0;
    };
    Fights GetFightsFrom(int node) const;  // number of fights on the shortest and on the longest path to an end
    // Counts nodes with a fight, up to and including this one.
    int GetCurrentFightNodeIndex(int currentNodeIndex) const;
    bool IsLastNode(int nodeIndex, bool isBranching) const;
    // The node at the end of the map, where a title fight may be; null if there is no such node.
    EpisodeNode* GetTitleNode(bool isBranching) const;
    void ResetTitleFight(bool isBranching) const;
    void ResetUserSelectedEnhancements();
    static std::string GetDifficultyText(eDifficulty difficulty);
    // The name of the difficulty, as players see it. `difficulty` is the index of this map in its episode.
    std::string Name(int difficulty) const;

    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;
    std::vector<Ptr<CharacterDetails>> GetAllOpponentsForRating() const;
    static constexpr int NoRating = -10000;
    int GetTargetRating(eDifficulty difficulty) const;  // calculated from the map's opponents; NoRating without any
    float GetWrittenRating() const;  // rating of the strongest opponent before any growth; surprise fights don't count
    bool HasOnlyGiants() const;      // every opponent is a giant, whose health or damage the map sets
    // The least factor on the opponents' strength for a player with a robot of this rating. 0: they don't grow.
    float GrowthAfter(float rating, eDifficulty difficulty) const;
    float GrowthAfterPlayer(eDifficulty difficulty) const;  // GrowthAfter() for the player's third best robot
    // Factor by which the opponents must grow, so that no node is easier than on the map `easier`.
    float StepFrom(const EpisodeDifficulty& easier) const;
    // Replaces robots that no longer exist, also in the rewards of fights.
    void ReplaceDisabledOpponents(const std::string& episodeName);

    bool IsAncestor(int ancestor, int node) const;
    // Nodes that are out of reach after the step from `node` to `next`.
    std::vector<int> GetInvalidChildren(int node, int next) const;

    std::string Pack() const;
    Result<void> Load(std::string_view data);
    void Saved(TextRecord::Fields& text);
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
    void Changes(TextRecord::Fields& text);  // the fields that are saved for additional stories (tours)
};

struct BattleGroupRules {
    int m_battleGroupCount = 3, m_usersPerBattleGroup = 10;
    // Percent of the event's time: members who join later get no reward for the alliance's place.
    int m_restrictionPercentage = 12;
    std::int64_t m_battleGroupCompletionPoint = 500;  // points that a captured map adds to the alliance's prestige
    FIELDS(m_battleGroupCount, m_usersPerBattleGroup, m_restrictionPercentage, m_battleGroupCompletionPoint)
};

// The map of an episode, an event, a war or a ladder of rivals. The player's progress on it is in
// EpisodeProgressionData.
class EpisodeData : public BattleGroupRules {
public:
    static constexpr const char* AssetPath = "12_ProgressionData/PveEpisodes/";
    EpisodeData();

    std::string name;
    int m_traversalCost = -1;  // energy for each node, unless the node or its difficulty sets another cost
    int m_id = 0;
    std::string m_episodeName;
    std::vector<EpisodeDifficulty> m_difficulty;
    int m_episodeShards = 0;
    eStoryLineTypes m_storyLine = eStoryLineTypes::NONE;
    eArenaType m_arenaType{};
    eShowType m_showType{-1};
    bool m_IsBranchNode = false;  // the map has several paths
    std::string m_nodeLinkData, m_nodeInfluenceData;
    eCostDebitFrequencey m_costDebitFrequencey = eCostDebitFrequencey::ONCE_PER_EVENT;
    FIELDS(name, m_traversalCost, m_id, m_episodeName, m_difficulty, m_episodeShards, m_storyLine, m_arenaType,
           m_showType, m_IsBranchNode, m_nodeLinkData, m_nodeInfluenceData, m_costDebitFrequencey)

    void Init();
    std::string GetTitle() const { return TitleOf(m_episodeName); }
    static std::string TitleOf(const std::string& map);  // name for the player; empty if the map has none
    EpisodeDifficulty& GetDifficulty(int index) { return m_difficulty.at(std::size_t(index)); }
    const EpisodeDifficulty& GetDifficulty(int index) const { return m_difficulty.at(std::size_t(index)); }
    EpisodeNode* GetNode(int difficulty, int node) const;  // null if there is none
    bool IsDifficultyValid(int index) const;
    int GetValidDifficultyCount() const;
    bool GetBranching() const;

    int GetEnergyInit(int difficulty) const;        // energy to enter the first node
    int GetEnergy(int difficulty, int node) const;  // energy to go on to this node
    void ResetUserChosenEnhancement();
    int GetTargetRating(eDifficulty difficulty) const { return GetDifficulty(Number(difficulty)).m_targetRating; }
    // Recommended rating of a team, if the opponents have grown by the factor `grown`.
    int GetIdealRating(int difficulty, float grown) const;
    std::vector<Ptr<CharacterDetails>> GetAllOpponents(eDifficulty difficulty) const;
    void ReplaceDisabledOpponents();

    // The text is "~v2" and then fields followed by "2;".
    std::string Pack() const;
    Result<void> Load(std::string_view data);
    Result<void> LoadBattleGroups(std::string_view data);
    void Saved(TextRecord::Fields& text);
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
    bool LoadFromFile(const std::string& episodeName);
    // Null if the asset is missing.
    static Ptr<EpisodeData> FromAsset(const std::string& episodeName);

    // Reads the links between the nodes from `m_nodeLinkData`. Returns false if there are none or the text is faulty,
    // for example if the paths lead in a circle.
    bool LoadNodeLinkData();
    bool LoadNodeInfluenceData();
    void IdentifyRootAndTailNodes(EpisodeDifficulty& difficulty);
    void SetPositionsByOrigin(EpisodeDifficulty& difficulty);
};
