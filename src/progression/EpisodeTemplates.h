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

// Templates for generated seasons: episodes whose opponents are chosen near the player's strength.

class TemplateOpponent {
public:
    eOpponentType m_opponentType = eOpponentType::RANDOM;
    eCharacterNames m_opponentName = eCharacterNames::None;            // only for the type SPECIFIC
    eCharacterColors m_opponentClass = eCharacterColors::TRANSPERENT;  // only for the type CLASS_TYPE
    eRarity m_opponentRarity = eRarity::STAR_1;                        // only for the type SPECIFIC; NONE: any
    FIELDS(m_opponentType, m_opponentName, m_opponentClass, m_opponentRarity)
};

struct TemplateNodeFight {
    eFightType m_fightType = eFightType::FIGHT_1v1;
    eMatchType m_matchType = eMatchType::STANDARD;
    TemplateOpponent m_opponent;
    float m_probability = 100;  // chance in percent that a node of the type FIGHT_REWARD gets this fight
    // Range for the opponent's strength, in percent of the rating of the episode's boss, or of the robot that is lent
    // to the player.
    float m_fightDiffPercentageMin = 100, m_fightDiffPercentageMax = 100;
    float m_aiDiffPercentageMin = 100, m_aiDiffPercentageMax = 100;
    // The robot that is lent to the player in a surprise fight.
    eCharacterNames m_surpriseID = eCharacterNames::None;
    float m_healthFactor = 1;  // above 1: a giant with so many times its usual health, except in a title fight
    FIELDS(m_fightType, m_matchType, m_opponent, m_probability, m_fightDiffPercentageMin, m_fightDiffPercentageMax,
           m_aiDiffPercentageMin, m_aiDiffPercentageMax, m_surpriseID, m_healthFactor)
};

struct TemplateEpisodeNode {
    eNodeType m_nodeType = eNodeType::FIGHT_REWARD;
    std::vector<TemplateNodeFight> m_nodeFightList;
    int m_minXpLevel = 0;  // account level from which on the node exists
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
    std::vector<TemplateEpisodeDifficulty> m_difficulty;  // if there are more difficulties, they use the last entry
    FIELDS(m_traversalCost, m_storyLine, m_arenaType, m_difficulty)
};

// Each season begins with a template for which `m_leadsSeason` is set.
struct TemplateEntry {
    std::string m_name;
    int m_minXpLevel = 0;
    bool m_leadsSeason = false;
    FIELDS(m_name, m_minXpLevel, m_leadsSeason)
};
struct TemplateList {
    static constexpr const char* AssetPath = "12_ProgressionData/TemplateList";
    std::vector<TemplateEntry> m_templates;  // sorted by level
    FIELDS(m_templates)
};
