#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class OpponentData;
enum class eFightType : int;
enum class eMatchType : int;

// One fight, ready to be played: its format, its rules, and the opponents in their order. They are the map's own.
class FightBase {
public:
    eFightType m_fightType{};
    eMatchType m_matchType{};
    std::vector<Ptr<OpponentData>> m_oppList;

    void Initialize(int nodeIndex, int fightIndex, eMatchType matchType, eFightType fightType);
    void InitAllOpponents();  // in full health
    std::vector<Ptr<CharacterDetails>> GetAllOpponents() const;

    static bool GetFightSingle(eFightType type);
    static bool GetFightTag(eFightType type);     // two opponents
    static bool GetFightTag3v3(eFightType type);  // three
    static int OpponentsIn(eFightType type);
    static float GrowthIn(eFightType type, float growth);  // none for who waits for a lent robot, always as strong
    static bool GetFightTagMix(eFightType type);
    static bool GetFightTagAny(eFightType type) { return GetFightTag(type) || GetFightTag3v3(type); }
    static bool GetFightTitle(eFightType type);
    static int GetFightPlayers(eFightType type, int opponentCount);
};
