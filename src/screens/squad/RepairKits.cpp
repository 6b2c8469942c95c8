#include "screens/squad/RepairKits.h"

#include <algorithm>
#include <cmath>

#include "characters/CharacterDetails.h"
#include "characters/PlayerInventory.h"
#include "characters/TeamSystem.h"
#include "economy/HealReviveKits.h"
#include "economy/Warehouse.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"

namespace {

// What one kit adds to that robot.
float HealthOf(const HealReviveKit& kit, const CharacterDetails& robot) {
    bool percent = kit.m_HealReviveKitValueType == eHealKitValueType::HEALTH_PERCENTAGE;
    return float(kit.m_HealValue) * (percent ? robot.m_Health / 100 : 1);
}

// The one that the player is about to fight with, when the robot is in it: each mode's team keeps its own wounds.
Team& TeamOf(const Ptr<CharacterDetails>& robot) {
    Team* current = PlayerData::Instance->CurrentTeam();
    auto isRobot = [&](const CharacterSlot& slot) { return slot.GetCharacter() == robot; };
    return current && std::ranges::any_of(current->m_characterSlots, isRobot)
               ? *current
               : PlayerData::Instance->m_teamSystem->m_storyModeTeam;
}

}  // namespace

// A missing part of a point is no damage.
bool RepairKits::IsHurt(const CharacterDetails& robot) { return robot.CurrentHealth() + 1 <= robot.m_Health; }

// As they are now: asked for its robots, the team would give them the health that its last fight left them.
RepairKits::Robots RepairKits::Squad(const Ptr<CharacterDetails>& robot) {
    Robots squad;
    for (const CharacterSlot& slot : TeamOf(robot).m_characterSlots)
        if (auto member = slot.GetCharacter()) squad.push_back(member);
    return std::ranges::count(squad, robot) ? squad : Robots{robot};
}

RepairKits::Robots RepairKits::Targets(eHealKitType type, const Ptr<CharacterDetails>& robot) {
    Robots robots = HealthReviveKitCollection::GetHealKitTeam(type) ? Squad(robot) : Robots{robot};
    bool revives = HealthReviveKitCollection::GetHealKitRevive(type);
    std::erase_if(robots, [revives](auto& one) { return !IsHurt(*one) || (one->CurrentHealth() <= 0) != revives; });
    return robots;
}

std::vector<eHealKitType> RepairKits::For(const Ptr<CharacterDetails>& robot) {
    auto types = HealthReviveKitCollection::GetAllHealReviveKitTypes();
    std::erase_if(types, [&](eHealKitType type) { return Targets(type, robot).empty(); });
    return types;
}

int RepairKits::Most(eHealKitType type, const Ptr<CharacterDetails>& robot) {
    auto kit = Warehouse::Instance().MyHealKitMasterCollection->GetHealReviveKitRef(type);
    Robots targets = Targets(type, robot);
    if (!kit || kit->m_HealValue < 1 || targets.empty()) return 0;
    if (HealthReviveKitCollection::GetHealKitRevive(type)) return 1;  // after the first one it stands
    int most = 1;
    for (auto& target : targets) {
        float missing = target->m_Health - target->CurrentHealth();
        most = std::max(most, int(std::ceil(missing / HealthOf(*kit, *target) - 0.01f)));
    }
    return most;
}

float RepairKits::HealthAfter(const HealReviveKit& kit, const CharacterDetails& robot, int count) {
    return std::min(robot.CurrentHealth() + HealthOf(kit, robot) * float(count), robot.m_Health);
}

bool RepairKits::Use(const Ptr<OwnedHealReviveKit>& kit, const Ptr<CharacterDetails>& robot, int count) {
    PlayerData& player = *PlayerData::Instance;
    eHealKitType type = kit->m_eHealthKitType;
    Robots targets = Targets(type, robot);
    count = std::min({count, kit->Quantity(), Most(type, robot)});
    if (count < 1) return false;
    auto record = kit->m_HealthKitRef;
    for (int i = 0; i < count; ++i)
        if (!player.m_PlayerInventory->ConsumeHealKit(type)) return i > 0;
    for (auto& target : targets) {
        target->SetCurrentHealth(HealthAfter(*record, *target, count));
        TeamOf(robot).KeepHealth(*target);
    }
    // The kits and what they did reach the disk in one piece.
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER | PlayerSaveData::MY_CHARACTERS, true);
    return true;
}
