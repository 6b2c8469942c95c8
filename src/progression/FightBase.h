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

    // Takes as many of the opponents as the format needs. `growth` is by how much they are stronger than written.
    void Initialize(const std::vector<Ptr<OpponentData>>& opponents, float growth, eMatchType matchType,
                    eFightType fightType);
    void InitAllOpponents();  // makes the opponents' robots, with full health
    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;
};
