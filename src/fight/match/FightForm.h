#pragma once

enum class eFightType : int;

struct FightForm {
    static bool GetFightSingle(eFightType type);
    static bool GetFightTag(eFightType type);     // at least one side has two robots, none has three
    static bool GetFightTag3v3(eFightType type);  // at least one side has three robots
    static int OpponentsIn(eFightType type);
    // The factor on the opponents' stats: `growth`, or 1 in a surprise fight, where the player borrows a robot that is
    // always equally strong.
    static float GrowthIn(eFightType type, float growth);
    static bool GetFightTagMix(eFightType type);
    static bool GetFightTagAny(eFightType type) { return GetFightTag(type) || GetFightTag3v3(type); }
    static bool GetFightTitle(eFightType type);
    static int GetFightPlayers(eFightType type, int opponentCount);
};
