#pragma once
#include <vector>

#include "economy/ItemTypes.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class HealReviveKit;
class OwnedHealReviveKit;

// What kits do for robots that a fight has hurt. Repair kits help those that still stand, revive kits those knocked
// out; a team kit works on everybody in the robot's squad. None is used up for nothing.
struct RepairKits {
    using Robots = std::vector<Ptr<CharacterDetails>>;

    static bool IsHurt(const CharacterDetails& robot);
    static Robots Squad(const Ptr<CharacterDetails>& robot);                   // it alone when it is in none
    static std::vector<eHealKitType> For(const Ptr<CharacterDetails>& robot);  // that help, held or not
    static Robots Targets(eHealKitType type, const Ptr<CharacterDetails>& robot);
    static int Most(eHealKitType type, const Ptr<CharacterDetails>& robot);  // of them that still do something
    static float HealthAfter(const HealReviveKit& kit, const CharacterDetails& robot, int count = 1);
    static bool Use(const Ptr<OwnedHealReviveKit>& kit, const Ptr<CharacterDetails>& robot, int count = 1);
};
