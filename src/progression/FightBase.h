#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class OpponentData;
enum class eFightType : int;
enum class eMatchType : int;

class FightBase {
public:
    eFightType m_fightType{};
    eMatchType m_matchType{};
    std::vector<Ptr<OpponentData>> m_oppList;

    // Takes as many of the opponents as the format needs. `growth` is a factor on their strength, except in surprise
    // fights.
    void Initialize(const std::vector<Ptr<OpponentData>>& opponents, float growth, eMatchType matchType,
                    eFightType fightType);
    void InitAllOpponents();
    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;
};
