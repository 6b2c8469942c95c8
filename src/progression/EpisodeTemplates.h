#pragma once
#include <vector>

#include "core/Arenas.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "fight/fighter/EnhancementData.h"
#include "fight/match/MatchKinds.h"
#include "player/items/Reward.h"
#include "progression/NodeFight.h"
#include "robots/DynamicAbility.h"

// From what the story makes its seasons without end: episodes with places left open, which opponents near the player's
// strength fill.

class TemplateOpponent {
public:
    eOpponentType m_opponentType = eOpponentType::RANDOM;
    eCharacterNames m_opponentName = eCharacterNames::None;            // SPECIFIC
    eCharacterColors m_opponentClass = eCharacterColors::TRANSPERENT;  // CLASS_TYPE
    eRarity m_opponentRarity = eRarity::STAR_1;                        // NONE: in which he comes nearest
    FIELDS(m_opponentType, m_opponentName, m_opponentClass, m_opponentRarity)
};

struct TemplateNodeFight {
    eFightType m_fightType = eFightType::FIGHT_1v1;
    eMatchType m_matchType = eMatchType::STANDARD;
    TemplateOpponent m_opponent;
    float m_probability = 100;                                             // percent, among the fights of its node
    float m_fightDiffPercentageMin = 100, m_fightDiffPercentageMax = 100;  // of the strength of the episode's boss
    float m_aiDiffPercentageMin = 100, m_aiDiffPercentageMax = 100;
    eCharacterNames m_surpriseID = eCharacterNames::None;  // lent to the player, who then meets opponents of his size
    float m_healthFactor = 1;                              // of a giant
    FIELDS(m_fightType, m_matchType, m_opponent, m_probability, m_fightDiffPercentageMin, m_fightDiffPercentageMax,
           m_aiDiffPercentageMin, m_aiDiffPercentageMax, m_surpriseID, m_healthFactor)
};

struct TemplateEpisodeNode {
    eNodeType m_nodeType = eNodeType::FIGHT_REWARD;
    std::vector<TemplateNodeFight> m_nodeFightList;
    int m_minXpLevel = 0;  // the account level from which on the node is there
    int m_overridenTraversalCost = -1;
    DynamicAbility m_dynamicAbility;
    EnhancementData m_enhancement;
    std::vector<EnhancementData> m_EnhancementChoices;
    FIELDS(m_nodeType, m_nodeFightList, m_minXpLevel, m_overridenTraversalCost, m_dynamicAbility, m_enhancement,
           m_EnhancementChoices)
};

struct TemplateEpisodeDifficulty {
    std::vector<TemplateEpisodeNode> Nodes;
    int m_traversalCost_Override = -1;
    FIELDS(Nodes, m_traversalCost_Override)
};

class TemplateEpisodeData {
public:
    int m_traversalCost = 1;
    eStoryLineTypes m_storyLine = eStoryLineTypes::STORY_1;
    eArenaType m_arenaType = eArenaType::CAVE;
    std::vector<TemplateEpisodeDifficulty> m_difficulty;  // the last one holds for harder ones too
    FIELDS(m_traversalCost, m_storyLine, m_arenaType, m_difficulty)
};

// Which templates there are. Some wait for the player's level; each season is led by one that has a rule of its own.
struct TemplateEntry {
    std::string m_name;
    int m_minXpLevel = 0;
    bool m_leadsSeason = false;
    FIELDS(m_name, m_minXpLevel, m_leadsSeason)
};
struct TemplateList {
    static constexpr const char* AssetPath = "12_ProgressionData/TemplateList";
    std::vector<TemplateEntry> m_templates;  // by level
    FIELDS(m_templates)
};
