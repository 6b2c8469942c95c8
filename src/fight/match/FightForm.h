#pragma once

enum class eFightType : int;

// How many robots face how many, and for what.
struct FightForm {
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
