#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "robots/CharacterFactors.h"

class CharacterDetails;
struct SynergyConfig;
enum class eCharStatTypeID : int;
enum class eGameMode : int;

// How strong a robot is: by itself, among others, against somebody. A value: asking for it changes nobody.
struct RobotStats : CharacterSynergyFactors {
    float rating = 0, health = 0, damage = 0;
    float critPercent = 0;    // chance, 0 to 1
    float critDamage = 0;     // added share of the damage
    float blockPrevent = 0;   // share of a blocked hit that is kept out, 0 to 1
    float healthRegen = 0;    // points a second
    float energyGain = 0;     // added share of the energy that attacks give
    int classBonus = 0;       // above 0: its class beats the opponent's
    float abilityChance = 1;  // what that does to the chance of its abilities

    // So many percent more, or less. Shares end at 1.
    void Raise(float RobotStats::*stat, float percent);
    void Raise(eCharStatTypeID stat, float percent);  // those that synergies and boosts name

    bool operator==(const RobotStats&) const = default;
};

// What raises the player's own robots wherever they are: his boosts.
struct RobotHelp {
    virtual void Raise(RobotStats& stats, const CharacterDetails& robot) const = 0;
    static inline const RobotHelp* ofPlayer = nullptr;
};

using RobotTeam = std::vector<Ptr<CharacterDetails>>;  // may hold empty places

RobotStats StatsOf(const CharacterDetails& robot);  // with boosts; no team helps it, and nobody knows whom it will meet
RobotStats StatsOf(const CharacterDetails& robot, const RobotTeam& team, eGameMode mode,
                   const CharacterDetails* opponent = nullptr);

// How many of the team awake this synergy of the robot.
int HelpersOf(const CharacterDetails& robot, const SynergyConfig& synergy, const RobotTeam& team, eGameMode mode);
