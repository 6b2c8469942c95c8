#include "progression/RepairKits.h"

#include <algorithm>
#include <cmath>

#include "core/ItemCategory.h"
#include "core/SaveChanges.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/TeamSystem.h"
#include "player/items/EconomyEvents.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemFamily.h"
#include "progression/MapPosition.h"
#include "progression/MatchUp.h"
#include "progression/SetItems.h"
#include "progression/events/EventData.h"
#include "progression/tutorial/DueLessons.h"
#include "robots/CharacterDetails.h"

namespace {

// Robots that may have lost their place in an automatic team because they are damaged or knocked out.
RepairKits::Robots ReplacedRobots(const Team& team) {
    RepairKits::Robots robots;
    if (team.m_id == Team::PlayersChoice) return robots;
    const auto& fought = MapPosition::Current().fighters;
    int places = team.GetUnlockedSlotCount();
    for (auto& robot : MatchUp::WhoMayEnterNext())
        if ((places-- > 0 || robot->CurrentHealth() <= 0 || std::ranges::count(fought, robot->Info())) &&
            !team.Holds(robot->Info()))
            robots.push_back(robot);
    return robots;
}

// The team with which the player is about to fight, if the robot belongs to it. Otherwise the story's team.
const Team& TeamOf(const Ptr<CharacterDetails>& robot) {
    TeamSystem& teams = *PlayerData::Instance->m_teamSystem;
    const Team* current = teams.GetTeam(MapPosition::Here());
    return current && (current->Holds(robot->Info()) || std::ranges::count(ReplacedRobots(*current), robot))
               ? *current
               : teams.m_storyModeTeam;
}

}  // namespace

bool RepairKits::AreAllowed(eGameMode mode) {
    const MapPosition& place = MapPosition::Current();
    const EventData* event = mode == eGameMode::PVE_EVENT        ? place.m_PvEEvent.Get()
                             : mode == eGameMode::ALLIANCE_EVENT ? place.m_AllianceEvent.Get()
                                                                 : nullptr;
    return event ? event->IsHealReviveEnabled() : mode != eGameMode::PVP_EVENT;
}

// Repair kits are also allowed before a versus event, because damage from the story counts there.
bool RepairKits::AreAllowedHere() {
    eGameMode mode = MapPosition::Here();
    return mode == eGameMode::PVP_EVENT || AreAllowed(mode);
}

float RepairKits::HealthOf(const ItemInfo& kit, const CharacterDetails& robot) {
    bool percent = kit.Subtype2 == Number(eHealKitValueType::HEALTH_PERCENTAGE);
    return float(kit.Value) * (percent ? robot.FullHealth() / 100 : 1);
}

// The kits of alliances and the normal kits have the same types. Before an alliance's fights, both may be used.
std::vector<ItemInfo> RepairKits::All() {
    eGameMode mode = MapPosition::Here();
    bool forAlliance = mode == eGameMode::ALLIANCE_EVENT || mode == eGameMode::ALLIANCE_WAR;
    std::vector<ItemInfo> kits;
    for (eHealKitType type : HealthReviveKitCollection::GetAllHealReviveKitTypes()) {
        if (forAlliance) kits.push_back(ItemFamily::Unit({eItemCategory::ALLIANCE_HEAL_REVIVE_KIT, type}));
        kits.push_back(ItemFamily::Unit({eItemCategory::HEAL_REVIVE_KIT, type}));
    }
    std::erase_if(kits, [](const ItemInfo& kit) { return kit.Item == eItemCategory::NONE; });
    std::erase_if(kits, [](const ItemInfo& kit) { return SetItems::Left(kit) == 0; });
    for (ItemInfo& kit : kits)
        kit.Quantity = std::min(PlayerData::Instance->m_PlayerInventory->Count(kit), SetItems::Left(kit));
    return kits;
}

// Before the player opens a map, it isn't known which robots an automatic team will have. Then only `robot` and damaged
// ones count.
RepairKits::Robots RepairKits::Squad(const Ptr<CharacterDetails>& robot) {
    const Team& team = TeamOf(robot);
    const bool isKnown = team.m_id == Team::PlayersChoice || MapPosition::Here() != eGameMode::NONE;
    auto isOfUse = [&](auto& one) { return one == robot || one->IsHurt(); };
    Robots squad = ReplacedRobots(team);
    std::erase_if(squad, std::not_fn(isOfUse));
    int places = team.GetUnlockedSlotCount();
    for (const CharacterSlot& slot : team.m_characterSlots)
        if (auto one = slot.GetCharacter(); one && places-- > 0 && (isKnown || isOfUse(one))) squad.push_back(one);
    return std::ranges::count(squad, robot) ? squad : Robots{robot};
}

RobotStats RepairKits::StatsOf(const Ptr<CharacterDetails>& robot) {
    const Robots mates = TeamOf(robot).GetCharacters();
    return ::StatsOf(*robot, std::ranges::count(mates, robot) ? mates : Robots(), MapPosition::Mode());
}

RepairKits::Robots RepairKits::Targets(const ItemInfo& kit, const Ptr<CharacterDetails>& robot) {
    auto type = eHealKitType(kit.Subtype1);
    Robots robots = HealthReviveKitCollection::GetHealKitTeam(type) ? Squad(robot) : Robots{robot};
    bool revives = HealthReviveKitCollection::GetHealKitRevive(type);
    std::erase_if(robots, [revives](auto& one) { return !one->IsHurt() || (one->CurrentHealth() <= 0) != revives; });
    return robots;
}

std::vector<ItemInfo> RepairKits::For(const Ptr<CharacterDetails>& robot) {
    std::vector<ItemInfo> kits = All();
    std::erase_if(kits, [&](const ItemInfo& kit) { return !std::ranges::count(Targets(kit, robot), robot); });
    return kits;
}

int RepairKits::Most(const ItemInfo& kit, const Ptr<CharacterDetails>& robot) {
    Robots targets = Targets(kit, robot);
    if (kit.Value < 1 || targets.empty()) return 0;
    if (HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kit.Subtype1))) return 1;
    int most = 1;
    for (auto& target : targets) {
        float missing = target->FullHealth() - target->CurrentHealth();
        most = std::max(most, int(std::ceil(missing / HealthOf(kit, *target) - 0.01f)));
    }
    return most;
}

float RepairKits::HealthAfter(const ItemInfo& kit, const CharacterDetails& robot, int count, float before) {
    float health = before + HealthOf(kit, robot) * float(count);
    return health > 0.99f * robot.FullHealth() ? robot.FullHealth() : health;  // the last percent needs no further kit
}

bool RepairKits::Use(const ItemInfo& kit, const Ptr<CharacterDetails>& robot, int count) {
    Robots targets = Targets(kit, robot);
    count =
        std::min({count, PlayerData::Instance->m_PlayerInventory->Count(kit), Most(kit, robot), SetItems::Left(kit)});
    if (count < 1 || !AreAllowedHere()) return false;
    EconomyEvents::OnKitUsed(*robot, kit, PlayerData::Instance->m_PlayerInventory->Count(kit), count);
    for (int i = 0; i < count; ++i)
        if (!PlayerData::Instance->m_PlayerInventory->Use(kit)) return i > 0;
    for (auto& target : targets) target->SetCurrentHealth(HealthAfter(kit, *target, count, target->CurrentHealth()));
    SetItems::Note(kit, count);
    DueLessons::HasRepaired(HealthReviveKitCollection::GetHealKitRevive(eHealKitType(kit.Subtype1)));
    SaveChanges::Changed(SaveChanges::MY_PLAYER | SaveChanges::MY_CHARACTERS, true);
    return true;
}
