#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class OpponentData;
enum class eFightType : int;
enum class eMatchType : int;

// One fight, ready to be played: its format, its rules, and the opponents in their order. The map owns the opponents.
class FightBase {
public:
    eFightType m_fightType{};
    eMatchType m_matchType{};
    std::vector<Ptr<OpponentData>> m_oppList;

    void Initialize(int nodeIndex, int fightIndex, eMatchType matchType, eFightType fightType);
    void InitAllOpponents();  // makes the opponents' robots, with full health
    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;
};
