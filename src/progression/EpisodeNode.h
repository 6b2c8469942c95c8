#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "fight/fighter/EnhancementData.h"
#include "progression/EntryEligibilty.h"
#include "progression/NodeFight.h"
#include "robots/DynamicAbility.h"

// To which other nodes a node lends its ability, and which nodes lend it theirs.
struct EpisodeNodeInfluenceData {
    std::vector<int> m_nodesInfluenced, m_influencers;
    FIELDS(m_nodesInfluenced, m_influencers)
};

// A node on the map of an episode. Links name other nodes by their index in the difficulty.
class EpisodeNode {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;

    int m_id = 0;
    eNodeType m_nodeType = eNodeType::REWARD_ONLY;
    std::vector<Ptr<NodeFight>> m_nodeFightList = {Make<NodeFight>()};
    Reward m_nodeReward;
    std::vector<int> m_parentID, m_childrenID;
    float m_positionX = 0, m_positionY = 0;
    EpisodeNodeInfluenceData m_InfluenceData;
    eBranchNodeType m_eBranchNodeType = eBranchNodeType::NONE;
    EntryEligibilty m_entryEligibility;
    DynamicAbility m_dynamicAbility;
    EnhancementData m_enhancement;
    std::vector<EnhancementData> m_EnhancementChoices;  // the player takes one of them
    int m_overridenTraversalCost = -1;                  // energy to come here; below 0: the node sets none
    FIELDS_SOME(m_id, m_nodeType, m_nodeFightList, m_nodeReward, m_parentID, m_childrenID, m_positionX, m_positionY,
                m_InfluenceData, m_eBranchNodeType, m_entryEligibility, m_dynamicAbility, m_enhancement,
                m_EnhancementChoices, m_overridenTraversalCost)

    EnhancementData m_UserChosenEnhancement;

    void Init(eDifficulty difficulty);  // draws random opponents, rewards and match types
    static bool GetNodeFight(eNodeType type);
    bool HasFight() const { return GetNodeFight(m_nodeType); }

    bool BranchValid() const { return !m_childrenID.empty() || !m_parentID.empty(); }

    const EntryEligibilty* GetEligibility() const { return GetEligibilityValid() ? &m_entryEligibility : nullptr; }
    bool GetEligibilityValid() const { return m_entryEligibility.GetValid(); }
    bool GetEligible(const Ptr<CharacterDetails>& robot) const;
    bool Admits(const Robots& robots, std::string& info) const;  // if false, `info` says what is missing
    std::string GetEligibilityInfo(bool gate) const;

    bool GetAbilityValid() const { return m_dynamicAbility.GetValid(); }
    const EnhancementData& GetEnhancement() const { return m_enhancement; }
    bool GetEnhancementValid() const { return m_enhancement.IsValid(); }
    bool GetEnhancementChoicesValid() const { return !m_EnhancementChoices.empty(); }
    void SetUserChosenEnhancement(const EnhancementData& choice) { m_UserChosenEnhancement = choice; }
    void ResetUserChosenEnhancement() { m_UserChosenEnhancement = {}; }
    bool GetUserChosenEnhancementValid() const { return m_UserChosenEnhancement.IsValid(); }

    Ptr<OpponentData> GetOpponent(int fightIndex, int index) const;  // null if there is none
    std::vector<Ptr<OpponentData>> GetAllOpponentsList() const;
    void ReplaceDisabledOpponents(std::vector<eCharacterNames>& exclude);  // replaces robots that no longer exist

    std::string Pack() const;
    void Load(std::string_view data);
    std::string Pack_ExtendedStory() const;
    void Load_ExtendedStory(std::string_view data);
    std::string PackUserSelectionEnhancementChoices() const;
    void LoadUserSelectionEnhancementChoices(std::string_view data);
    void Saved(TextRecord::Fields& text);

private:
    void Changes(TextRecord::Fields& text);  // the fields that are saved for additional stories (tours)
};
