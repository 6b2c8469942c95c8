#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "robots/CharacterFactors.h"

class CharacterDetails;
struct SynergyConfig;
enum class eCharStatTypeID : int;
enum class eGameMode : int;

struct RobotStats : CharacterSynergyFactors {
    float rating = 0, health = 0, damage = 0;
    float critPercent = 0;    // chance, 0 to 1
    float critDamage = 0;     // a critical hit adds DAMAGE_CRITICAL_HIT times this part of the damage
    float blockPrevent = 0;   // how well the robot's guard protects, 0 to 1
    float healthRegen = 0;    // points per second
    float energyGain = 0;     // raises the energy that attacks give
    int classBonus = 0;       // above 0: the robot's class beats that of the opponent
    float abilityChance = 1;  // factor for the chance of the robot's abilities, from the class bonus

    // Raises a stat by a percentage, which may be negative. `critPercent` and `blockPrevent` don't rise above 1.
    void Raise(float RobotStats::*stat, float percent);
    void Raise(eCharStatTypeID stat, float percent);

    bool operator==(const RobotStats&) const = default;
};

struct RobotHelp {
    virtual void Raise(RobotStats& stats, const CharacterDetails& robot) const = 0;
    static inline const RobotHelp* ofPlayer = nullptr;
};

using RobotTeam = std::vector<Ptr<CharacterDetails>>;  // may contain null

RobotStats StatsOf(const CharacterDetails& robot);  // with boosts, but without a team or an opponent
RobotStats StatsOf(const CharacterDetails& robot, const RobotTeam& team, eGameMode mode,
                   const CharacterDetails* opponent = nullptr);

// How many different teammates enable this synergy of the robot.
int HelpersOf(const CharacterDetails& robot, const SynergyConfig& synergy, const RobotTeam& team, eGameMode mode);
