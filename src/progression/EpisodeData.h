#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Result.h"
#include "progression/EpisodeNode.h"

class DifficultyProgressionData;
class EventData;
enum class eArenaType : int;
enum class eDifficulty : int;
enum class eShowType : int;

struct ScorePointData {
    int MatchPoints = 0, CompletionPoints = 0;
    FIELDS(MatchPoints, CompletionPoints)
};

// Of the way that the player walks. Where ways part, the others close behind him: they don't count.
struct FightCount {
    int won = 0, all = 0;
};

// One way through an episode: its nodes in order, and what reaching the end gives.
class EpisodeDifficulty {
public:
    int m_id = 0;
    std::vector<Ptr<EpisodeNode>> Nodes;
    Reward m_difficultyReward, m_completionReward;  // for the end, and for having seen every node
    int m_targetRating = -1;                        // of the team that it is made for
    int m_RecommendedUserCount = 10;                // on an alliance's map
    float m_diffMultiplier = 1;
    int m_traversalCost_Override = -1;  // below 0: the episode's
    int m_entyCost_Override = -1;       // in money; below 1: none
    eMatchGenderWarningType m_warningType = eMatchGenderWarningType::NONE;
    EntryEligibilty m_EntryEligibilty;
    DynamicAbility m_dynamicAbility;  // of every opponent
    std::string m_DiffBG;
    Reward m_conquerorReward, m_percentageCompletionReward;
    ScorePointData m_ScorePointData;
    eDifficulty m_targetDifficulty = eDifficulty(13);  // whose rewards it gives; 13: its own
    FIELDS_SOME(m_id, Nodes, m_difficultyReward, m_completionReward, m_targetRating, m_RecommendedUserCount,
                m_diffMultiplier, m_traversalCost_Override, m_entyCost_Override, m_warningType, m_EntryEligibilty,
                m_dynamicAbility, m_DiffBG, m_conquerorReward, m_percentageCompletionReward, m_ScorePointData,
                m_targetDifficulty)

    void Init(const std::string& episodeName);
    bool IsValid() const { return !Nodes.empty(); }
    EpisodeNode* GetNode(int index) const;  // null outside the list
    EpisodeNode* GetLastFight() const;
    eDifficulty GetTargetDifficulty(eDifficulty difficulty) const;
    int GetTotalFights() const;
    struct Fights {
        int fewest = 0, most = 0;
    };
    Fights GetFightsFrom(int node) const;  // on the shortest and on the longest way from there to an end
    FightCount CountFights(const DifficultyProgressionData& record) const;
    int GetCurrentFightNodeIndex(int currentNodeIndex) const;  // how many fights there are up to this node
    bool IsLastNode(int nodeIndex, bool isBranching) const;
    EpisodeNode* GetTitleNode(bool isBranching) const;  // where the title fight is; null without one
    void ResetTitleFight(bool isBranching) const;       // it is a plain fight from now on
    void ResetUserSelectedEnhancements();
    static std::string GetDifficultyText(eDifficulty difficulty);
    std::string Name(int difficulty) const;  // of this one, at that place of its map

    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;  // of the prepared fights
    std::vector<Ptr<CharacterDetails>> GetAllOpponentsForRating() const;
    static constexpr int NoRating = -10000;
    int GetTargetRating(eDifficulty difficulty) const;        // from its opponents; NoRating without any
    static int GetTargetRatingStory(eDifficulty difficulty);  // from the player's best robots
    float GetWrittenRating() const;                           // of its strongest opponent, before he grows
    bool HasOnlyGiants() const;                               // who have more health than others of their strength
    float GrowthAfter(float rating,
                      eDifficulty difficulty) const;        // the least factor on its opponents for such a robot
    float GrowthAfterPlayer(eDifficulty difficulty) const;  // and for this player's
    float StepFrom(const EpisodeDifficulty& easier) const;  // the factor that makes nobody weaker than there
    void ReplaceDisabledOpponents(const std::string& episodeName);  // and rewards: robots that no longer exist

    // The branches of the map.
    bool IsAncestor(int ancestor, int node) const;
    std::vector<int> GetInvalidChildren(int node, int next) const;  // out of reach for who goes from node to next

    std::string Pack() const;  // each field followed by "3;"
    Result<void> Load(std::string_view data);
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
};

// How the members of an alliance share the maps of an event.
struct BattleGroupRules {
    int m_battleGroupCount = 3, m_usersPerBattleGroup = 10;
    int m_restrictionPercentage = 12;  // of its time: who came to the alliance later gets nothing for its place
    std::int64_t m_battleGroupCompletionPoint = 500;  // that a captured map adds to the alliance's prestige
    FIELDS(m_battleGroupCount, m_usersPerBattleGroup, m_restrictionPercentage, m_battleGroupCompletionPoint)
};

// The map of an episode, an event, a war or a ladder of rivals: configuration, which playing does not change. What the
// player has done there stands in EpisodeProgressionData.
class EpisodeData : public BattleGroupRules {
public:
    static constexpr const char* AssetPath = "12_ProgressionData/PveEpisodes/";
    EpisodeData();

    std::string name;          // of the asset that it came from
    int m_traversalCost = -1;  // energy for each node, where neither it nor its difficulty says otherwise
    int m_id = 0;
    std::string m_episodeName;
    std::vector<EpisodeDifficulty> m_difficulty;
    int m_episodeShards = 0;
    eStoryLineTypes m_storyLine = eStoryLineTypes::NONE;
    eArenaType m_arenaType{};
    eShowType m_showType{-1};
    bool m_IsBranchNode = false;  // the player chooses the way
    std::string m_nodeLinkData, m_nodeInfluenceData;
    eCostDebitFrequencey m_costDebitFrequencey = eCostDebitFrequencey::ONCE_PER_EVENT;
    FIELDS(name, m_traversalCost, m_id, m_episodeName, m_difficulty, m_episodeShards, m_storyLine, m_arenaType,
           m_showType, m_IsBranchNode, m_nodeLinkData, m_nodeInfluenceData, m_costDebitFrequencey)

    void Init();  // makes it ready for play
    std::string GetTitle() const { return TitleOf(m_episodeName); }
    static std::string TitleOf(const std::string& map);  // for the player; empty for one without a name of its own
    EpisodeDifficulty& GetDifficulty(int index) { return m_difficulty.at(std::size_t(index)); }
    const EpisodeDifficulty& GetDifficulty(int index) const { return m_difficulty.at(std::size_t(index)); }
    EpisodeNode* GetNode(int difficulty, int node) const;  // null where there is none
    bool IsDifficultyValid(int index) const;
    int GetValidDifficultyCount() const;
    bool GetBranching() const;

    int GetEnergyInit(int difficulty) const;        // for the first step
    int GetEnergy(int difficulty, int node) const;  // for a later one
    void ResetUserChosenEnhancement();
    int GetTargetRating(eDifficulty difficulty) const { return GetDifficulty(Number(difficulty)).m_targetRating; }
    int GetIdealRating(int difficulty, float grown) const;  // of a team, against opponents that have grown so much
    std::vector<RewardItem> GetRewardBoxItems(int nodeIndex, int difficulty,
                                              const DifficultyProgressionData* data) const;
    int GetRewardBoxCount(int nodeIndex, int difficulty, const DifficultyProgressionData* data) const;
    std::vector<Ptr<CharacterDetails>> GetAllOpponents(eDifficulty difficulty) const;
    void ReplaceDisabledOpponents();

    // --- as text, "~v2" and then fields followed by "2;": services send maps in this form, and saves keep them. A text
    // that is no good map changes nothing.
    std::string Pack() const;
    Result<void> Load(std::string_view data);
    Result<void> LoadBattleGroups(std::string_view data);  // the maps of an alliance's groups have a form of their own
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
    bool LoadFromFile(const std::string& episodeName);
    static Ptr<EpisodeData> FromAsset(const std::string& episodeName);  // ready for play; none when it is missing

    // --- the ways between the nodes. A graph with a cycle or a wrong index is refused and the map left as it is.
    bool LoadNodeLinkData();
    bool LoadNodeInfluenceData();
    void IdentifyRootAndTailNodes(EpisodeDifficulty& difficulty);
    void SetPositionsByOrigin(EpisodeDifficulty& difficulty);
};
