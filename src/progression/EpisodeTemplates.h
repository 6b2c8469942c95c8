#pragma once
#include <vector>

#include "economy/Reward.h"
#include "progression/NodeFight.h"

// From what the story makes its seasons without end: episodes with places left open, which opponents near the player's
// strength fill.

class TemplateOpponent {
public:
    eOpponentType m_opponentType = eOpponentType::RANDOM;
    eCharacterNames m_opponentName = eCharacterNames::None;            // SPECIFIC
    eCharacterColors m_opponentClass = eCharacterColors::TRANSPERENT;  // CLASS_TYPE
    eRarity m_opponentRarity = eRarity::STAR_1;
    int m_opponentLevel = 0;
    FIELDS(m_opponentType, m_opponentName, m_opponentClass, m_opponentRarity, m_opponentLevel)
};

struct TemplateNodeFight {
    eFightType m_fightType = eFightType::FIGHT_1v1;
    eMatchType m_matchType = eMatchType::STANDARD;
    TemplateOpponent m_opponent;
    float m_probability = 100;                                             // percent, among the fights of its node
    float m_fightDiffPercentageMin = 100, m_fightDiffPercentageMax = 100;  // of the strength of the episode's boss
    float m_aiDiffPercentageMin = 100, m_aiDiffPercentageMax = 100;
    FIELDS(m_fightType, m_matchType, m_opponent, m_probability, m_fightDiffPercentageMin, m_fightDiffPercentageMax,
           m_aiDiffPercentageMin, m_aiDiffPercentageMax)
};

struct TemplateEpisodeNode {
    eNodeType m_nodeType = eNodeType::FIGHT_REWARD;
    std::vector<TemplateNodeFight> m_nodeFightList;
    int m_minXpLevel = 0;  // the account level from which on the node is there
    int m_overridenTraversalCost = -1;
    FIELDS(m_nodeType, m_nodeFightList, m_minXpLevel, m_overridenTraversalCost)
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
    std::vector<TemplateEpisodeDifficulty> m_difficulty;
    FIELDS(m_traversalCost, m_storyLine, m_arenaType, m_difficulty)
};
