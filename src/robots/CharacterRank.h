#pragma once
#include <vector>

#include "engine/base/Fields.h"

enum class eCharacterColors : int;
enum class eRankUpMaterialTypes : int;
enum class eTierType : int;
enum class eTrainingTypes : int;

// `m_upgradeXp` is the XP from this level to the next one. It is 0 at the last level of a rank.
struct CharacterLevel {
    int m_id = 0;
    int m_upgradeXp = 0;
    float m_InterpMultiplier = 0;  // position between the robot's lowest stats (0) and its highest (1)
    FIELDS(m_id, m_upgradeXp, m_InterpMultiplier)
};

struct CharacterRankUp {
    CharacterRankUp();

    eTierType m_tier;
    eTrainingTypes m_TrnType{};
    int m_quantity = 1;
    FIELDS(m_tier, m_TrnType, m_quantity)

    eRankUpMaterialTypes MaterialFor(eCharacterColors robotClass) const;
};

struct CharacterRank {
    std::vector<CharacterLevel> m_characterLeveList;
    std::vector<CharacterRankUp> m_rankUpReq;
    int m_rankUpCost = 0;  // cash
    FIELDS(m_characterLeveList, m_rankUpReq, m_rankUpCost)

    int MaxLevel() const { return int(m_characterLeveList.size()) - 1; }

    struct Progress {
        int level = 0, xp = 0;
    };
    Progress Advance(Progress from, int xp) const;
};
