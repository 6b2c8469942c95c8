#include "screens/squad/RepairKits.h"

#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "characters/PlayerInventory.h"
#include "characters/TeamSystem.h"
#include "economy/HealReviveKits.h"
#include "save/PlayerData.h"
#include "save/PlayerSaveData.h"

// A missing part of a point is no damage.
bool RepairKits::IsHurt(const CharacterDetails& robot) { return robot.CurrentHealth() + 1 <= robot.m_Health; }

std::vector<Ptr<CharacterDetails>> RepairKits::Targets(eHealKitType type, const Ptr<CharacterDetails>& robot) {
    std::vector<Ptr<CharacterDetails>> robots{robot};
    if (HealthReviveKitCollection::GetHealKitTeam(type)) {
        auto squad = PlayerData::Instance->m_teamSystem->m_storyModeTeam.GetCharacterListForTeam();
        if (std::ranges::count(squad, robot)) robots = squad;
    }
    bool revives = HealthReviveKitCollection::GetHealKitRevive(type);
    std::erase_if(robots, [revives](auto& one) { return !IsHurt(*one) || (one->CurrentHealth() <= 0) != revives; });
    return robots;
}

std::vector<Ptr<OwnedHealReviveKit>> RepairKits::For(const Ptr<CharacterDetails>& robot) {
    std::vector<Ptr<OwnedHealReviveKit>> kits;
    for (eHealKitType type : HealthReviveKitCollection::GetAllHealReviveKitTypes()) {
        auto kit = PlayerData::Instance->m_PlayerInventory->GetOwnedHealReviveKits().Find(type);
        if (kit && (*kit)->Quantity() > 0 && !Targets(type, robot).empty()) kits.push_back(*kit);
    }
    return kits;
}

float RepairKits::HealthAfter(const HealReviveKit& kit, const CharacterDetails& robot) {
    bool percent = kit.m_HealReviveKitValueType == eHealKitValueType::HEALTH_PERCENTAGE;
    float more = float(kit.m_HealValue) * (percent ? robot.m_Health / 100 : 1);
    return std::min(robot.CurrentHealth() + more, robot.m_Health);
}

bool RepairKits::Use(const Ptr<OwnedHealReviveKit>& kit, const Ptr<CharacterDetails>& robot) {
    PlayerData& player = *PlayerData::Instance;
    auto targets = Targets(kit->m_eHealthKitType, robot);
    if (targets.empty() || !player.m_PlayerInventory->ConsumeHealKit(kit->m_eHealthKitType)) return false;
    for (auto& target : targets) {
        target->SetCurrentHealth(HealthAfter(*kit->m_HealthKitRef, *target));
        player.m_teamSystem->m_storyModeTeam.KeepHealth(*target);
    }
    // The kit and what it did reach the disk in one piece.
    if (PlayerSaveData* save = GameParts::Save())
        save->SetDirty(PlayerSaveData::MY_PLAYER | PlayerSaveData::MY_CHARACTERS, true);
    return true;
}
