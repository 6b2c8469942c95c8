#pragma once
#include <vector>

#include "engine/base/Ptr.h"
#include "player/items/ItemInfo.h"

class CharacterDetails;
struct RobotStats;
enum class eGameMode : int;

// Repair kits work on robots that still stand, and revive kits on those knocked out. A team kit works on the robot's
// squad. Alliance kits work only before an alliance's fights.
struct RepairKits {
    using Robots = std::vector<Ptr<CharacterDetails>>;

    static bool AreAllowed(eGameMode mode);
    static bool AreAllowedHere();        // whether repairs are allowed in the player's current mode
    static std::vector<ItemInfo> All();  // kits that work in the current mode; the quantity may be 0
    static float HealthOf(const ItemInfo& kit, const CharacterDetails& robot);  // health that one kit adds
    static Robots Squad(const Ptr<CharacterDetails>& robot);  // the robot's squad; only the robot itself if it has none
    static RobotStats StatsOf(const Ptr<CharacterDetails>& robot);
    // Kits that would help the robot; the quantity may be 0.
    static std::vector<ItemInfo> For(const Ptr<CharacterDetails>& robot);
    static Robots Targets(const ItemInfo& kit, const Ptr<CharacterDetails>& robot);
    // How many of these kits would have an effect.
    static int Most(const ItemInfo& kit, const Ptr<CharacterDetails>& robot);
    static float HealthAfter(const ItemInfo& kit, const CharacterDetails& robot, int count, float before);
    static bool Use(const ItemInfo& kit, const Ptr<CharacterDetails>& robot, int count = 1);
};
