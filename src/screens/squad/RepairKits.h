#pragma once
#include <vector>

#include "economy/ItemTypes.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class HealReviveKit;
class OwnedHealReviveKit;

// What the kits in the player's hands do for robots that a fight has hurt. Repair kits help those that still stand,
// revive kits those knocked out; a team kit works on everybody in the robot's squad.
struct RepairKits {
    static bool IsHurt(const CharacterDetails& robot);
    static std::vector<Ptr<OwnedHealReviveKit>> For(const Ptr<CharacterDetails>& robot);  // the held ones that help
    static std::vector<Ptr<CharacterDetails>> Targets(eHealKitType type, const Ptr<CharacterDetails>& robot);
    static float HealthAfter(const HealReviveKit& kit, const CharacterDetails& robot);
    static bool Use(const Ptr<OwnedHealReviveKit>& kit, const Ptr<CharacterDetails>& robot);
};
