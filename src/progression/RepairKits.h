#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"

class CharacterDetails;
struct RobotStats;
enum class eGameMode : int;

// What kits do for robots that a fight has hurt. Repair kits help those that still stand, revive kits those knocked
// out; a team kit works on everybody in the robot's squad. None is used up for nothing. Those of an alliance work
// before its fights only.
struct RepairKits {
    using Robots = std::vector<Ptr<CharacterDetails>>;

    static bool AreAllowed(eGameMode mode);  // some events take the robots as they come
    static bool AreAllowedHere();            // where the player is; else `Use` does nothing
    static std::vector<ItemInfo> All();      // that work before a fight of this mode; the quantity may be 0
    static float HealthOf(const ItemInfo& kit, const CharacterDetails& robot);  // that one of them adds
    static Robots Squad(const Ptr<CharacterDetails>& robot);                    // it alone when it is in none
    static RobotStats StatsOf(const Ptr<CharacterDetails>& robot);              // as its squad makes it
    static std::vector<ItemInfo> For(const Ptr<CharacterDetails>& robot);       // that help it; the quantity may be 0
    static Robots Targets(const ItemInfo& kit, const Ptr<CharacterDetails>& robot);
    static int Most(const ItemInfo& kit, const Ptr<CharacterDetails>& robot);  // of them that still do something
    static float HealthAfter(const ItemInfo& kit, const CharacterDetails& robot, int count, float before);
    static bool Use(const ItemInfo& kit, const Ptr<CharacterDetails>& robot, int count = 1);
};
