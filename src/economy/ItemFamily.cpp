#include "economy/ItemFamily.h"

#include "characters/PlayerInventory.h"
#include "economy/AutoWinTickets.h"
#include "economy/Boosts.h"
#include "economy/EnergyRefills.h"
#include "economy/HealReviveKits.h"
#include "economy/HeldItems.h"
#include "economy/ItemInfo.h"
#include "economy/ItemInventory.h"
#include "economy/StashInventory.h"
#include "economy/TimedItems.h"
#include "economy/UpgradeMaterials.h"
#include "economy/Warehouse.h"

namespace {

using Category = eItemCategory;
using Stock = ItemInventory;

const Warehouse& ItemCatalogues() { return Warehouse::Instance(); }

// The definitions. What is sold, and what a unit is made of, comes from here.
auto LevelUpOf(int tier, int color) {
    return ItemCatalogues().MyLevelUpCollection->GetLevelUpMaterial(eTierType(tier), eCharacterColors(color));
}
auto RankUpOf(int tier, int type) {
    return ItemCatalogues().MyRankUpMatCollection->GetRankupMaterial(eTierType(tier), eRankUpMaterialTypes(type));
}
auto OverDriveOf(int rarity, int color) {
    return ItemCatalogues().ODMatCollection->GetOverDriveMaterial(eRarity(rarity), eCharacterColors(color));
}
auto StyleSkillOf(int rarity, int color) {
    return ItemCatalogues().StyleSkillsCollection->GetStyleSkills(eRarity(rarity), eCharacterColors(color));
}
auto KitOf(int type, int) {
    return ItemCatalogues().MyHealKitMasterCollection->GetHealReviveKitRef(eHealKitType(type));
}
auto AllianceKitOf(int type, int) {
    return ItemCatalogues().MyAllianceHealKitMasterCollection->GetAllianceHealReviveKitRef(eAllianceHealKitType(type));
}
auto RefillOf(int type, int mode) {
    return ItemCatalogues().MyEnergyRefillsCollection->GetEnergyRefillsRef(eEnergyRefillsTypes(type),
                                                                           eEnergyMode(mode));
}
auto TicketOf(int type, int) { return ItemCatalogues().MyAutoWinTicketCollection->GetAutoWinTicket(eDifficulty(type)); }
auto BoostOf(int id, int) { return ItemCatalogues().BoostMasterCollection->GetBoostByKey(eBoostID(id)); }
auto VersusBoostOf(int id, int) { return ItemCatalogues().VsBoostCollection->GetBoostByKey(eVSBoostID(id)); }
auto MultiplierOf(int type, int) {
    return ItemCatalogues().MyAlliancePointMultiplierCollection->GetAlliancePointMultiplierItemsRef(
        eAlliancePointMultiplierItemType(type));
}

template <auto Find>
Ptr<StoreItem> Definition(int a, int b) {
    return Find(a, b);
}
template <auto Find, class Entry>
Ptr<OwnedItem> OfDefinition(int a, int b) {
    auto definition = Find(a, b);
    return definition ? Make<Entry>(definition) : Ptr<Entry>();
}
template <auto Find, class Entry, class Key>
Ptr<OwnedItem> OfKey(int a, int b) {
    return Find(a, b) ? Make<Entry>(Key(a)) : Ptr<Entry>();
}

// The player's entry of a kind; none for what he never had.
auto RankUpHeld(const Stock& items, int a, int b) {
    return items.GetRankUpMaterial(eTierType(a), eRankUpMaterialTypes(b));
}
auto OverDriveHeld(const Stock& items, int a, int b) {
    return items.GetOverDriveMaterial(eRarity(a), eCharacterColors(b));
}
auto StyleSkillHeld(const Stock& items, int a, int b) {
    return items.GetStyleSkillMaterial(eRarity(a), eCharacterColors(b));
}
auto KitHeld(const Stock& items, int a, int) { return items.GetHealReviveKit(eHealKitType(a)); }
auto AllianceKitHeld(const Stock& items, int a, int) { return items.GetAllianceHealReviveKit(eAllianceHealKitType(a)); }
auto RefillHeld(const Stock& items, int a, int b) {
    return items.GetEnergyRefills(eEnergyRefillsTypes(a), eEnergyMode(b));
}
auto TicketHeld(const Stock& items, int a, int) { return items.GetAutoWinTicket(eDifficulty(a)); }
auto BoostHeld(const Stock& items, int a, int) { return items.GetBoostInfoFromInventory(eBoostID(a)); }
auto VersusBoostHeld(const Stock& items, int a, int) { return items.GetVSBoostInfoFromInventory(eVSBoostID(a)); }

template <auto Held>
bool HasRoom(const Stock& items, int a, int b) {
    return HeldItems::Fits(Held(items, a, b), 1);
}
template <auto Held>
void TakeOne(Stock& items, int a, int b, int) {
    HeldItems::Remove(Held(items, a, b));
}
template <auto Held>
void Take(Stock& items, int a, int b, int count) {
    HeldItems::Remove(Held(items, a, b), count);
}

constexpr ItemFamily ItemFamilies[] = {
    {Category::CHAR_LEVELUP_MATERIAL, Definition<LevelUpOf>, OfDefinition<LevelUpOf, OwnedLevelUpMaterial>,
     [](Stock& items, int a, int b) { return items.AddLevelUpMaterial(LevelUpOf(a, b)); },
     [](const Stock& items, int a, int b) { return items.CheckAddLevelUpMaterial(LevelUpOf(a, b), 1); },
     [](Stock& items, int a, int b, int) { items.RemoveLevelUpFromInventory(eTierType(a), eCharacterColors(b)); }, 0.2f,
     []() -> Ptr<OwnedItem> { return Make<OwnedLevelUpMaterial>(); },
     [](ItemInfo& info) {
         if (auto material = LevelUpOf(info.Subtype1, info.Subtype2)) info.Value = material->m_xp;
     }},
    {Category::CHAR_RANKUP_MATERIAL, Definition<RankUpOf>, OfDefinition<RankUpOf, OwnedRankUpMaterial>,
     [](Stock& items, int a, int b) { return items.AddRankUpMaterial(RankUpOf(a, b)); }, HasRoom<RankUpHeld>,
     TakeOne<RankUpHeld>, 0.4f},
    {Category::OVERDRIVE_MATERIAL, Definition<OverDriveOf>, OfDefinition<OverDriveOf, OwnedOverDriveMaterial>,
     [](Stock& items, int a, int b) { return items.AddOverdriveMaterial(OverDriveOf(a, b)); }, HasRoom<OverDriveHeld>,
     TakeOne<OverDriveHeld>, 0.4f},
    {Category::SKILL_MATERIAL_STYLE, Definition<StyleSkillOf>, OfDefinition<StyleSkillOf, OwnedStyleSkillMaterial>,
     [](Stock& items, int a, int b) { return items.AddStyleSkillMaterial(StyleSkillOf(a, b)); },
     HasRoom<StyleSkillHeld>, TakeOne<StyleSkillHeld>, 0.4f},
    {Category::HEAL_REVIVE_KIT, Definition<KitOf>, OfKey<KitOf, OwnedHealReviveKit, eHealKitType>,
     [](Stock& items, int a, int) { return items.AddHealReviveKitToInventory(eHealKitType(a)); }, HasRoom<KitHeld>,
     Take<KitHeld>, 0.05f, nullptr,
     [](ItemInfo& info) {
         if (auto kit = KitOf(info.Subtype1, 0))
             info.Subtype2 = Number(kit->m_HealReviveKitValueType), info.Value = kit->m_HealValue;
     }},
    {Category::ALLIANCE_HEAL_REVIVE_KIT, Definition<AllianceKitOf>,
     OfKey<AllianceKitOf, AllianceOwnedHealReviveKit, eAllianceHealKitType>,
     [](Stock& items, int a, int) { return items.AddAllianceHealReviveKitToInventory(eAllianceHealKitType(a)); },
     HasRoom<AllianceKitHeld>, Take<AllianceKitHeld>, 0.05f, nullptr,
     [](ItemInfo& info) {
         if (auto kit = AllianceKitOf(info.Subtype1, 0))
             info.Subtype2 = Number(kit->m_AllianceHealReviveKitValueType), info.Value = kit->m_HealValue;
     }},
    {Category::ENERGY_REFILLS, Definition<RefillOf>,
     [](int a, int b) -> Ptr<OwnedItem> {
         return RefillOf(a, b) ? Make<OwnedEnergyRefills>(eEnergyRefillsTypes(a), eEnergyMode(b)) : nullptr;
     },
     [](Stock& items, int a, int b) { return items.AddEnergyRefills(eEnergyRefillsTypes(a), eEnergyMode(b), 1); },
     HasRoom<RefillHeld>, TakeOne<RefillHeld>, 0.05f, nullptr,
     [](ItemInfo& info) {
         if (info.Subtype2 < 0 || info.Subtype2 >= Number(eEnergyMode::MAX)) info.Subtype2 = 0;
         if (auto refill = RefillOf(info.Subtype1, info.Subtype2)) info.Value = refill->m_EnergyUnits;
     }},
    {Category::AUTO_WIN_TICKET, Definition<TicketOf>, OfKey<TicketOf, OwnedAutoWinTicket, eDifficulty>,
     [](Stock& items, int a, int) { return items.AddAutoWinTicketToInventory(eDifficulty(a)); }, HasRoom<TicketHeld>,
     TakeOne<TicketHeld>, 0.1f},
    {Category::BOOSTS, Definition<BoostOf>, OfKey<BoostOf, OwnedBoostInfo, eBoostID>,
     [](Stock& items, int a, int) { return items.AddBoostToInventory(eBoostID(a)); }, HasRoom<BoostHeld>,
     Take<BoostHeld>, 0.08f, []() -> Ptr<OwnedItem> { return Make<OwnedBoostInfo>(); }},
    {Category::VERSUS_BOOST, Definition<VersusBoostOf>, OfKey<VersusBoostOf, OwnedVersusBoostInfo, eVSBoostID>,
     [](Stock& items, int a, int) { return items.AddVSBoostToInventory(eVSBoostID(a)); }, HasRoom<VersusBoostHeld>,
     Take<VersusBoostHeld>, 0, []() -> Ptr<OwnedItem> { return Make<OwnedVersusBoostInfo>(); }},
    {Category::ALLIANCE_POINT_MULTIPLIER, Definition<MultiplierOf>,
     OfKey<MultiplierOf, OwnedAlliancePointMultiplierItem, eAlliancePointMultiplierItemType>,
     [](Stock& items, int a, int) { return items.AddAlliancePointMultiplierItem(eAlliancePointMultiplierItemType(a)); },
     [](const Stock& items, int a, int) {
         return items.CheckAddAlliancePointMultiplier(eAlliancePointMultiplierItemType(a), 1);
     },
     [](Stock&, int, int, int) {}, 0.2f},  // used up by its time alone
};

}  // namespace

bool ItemFamily::Give(PlayerInventory& items, int a, int b) const {
    if (!definition(a, b)) return false;
    if (add(*items.m_ItemsInventory, a, b)) return true;
    Ptr<OwnedItem> unit = make(a, b);
    if (unit->Quantity() != 1) unit->SetQuantity(1);
    items.m_StashInventory->AddItemsToStash(unit);
    return false;
}

const ItemFamily* ItemFamily::Of(eItemCategory category) {
    auto family = std::ranges::find(ItemFamilies, category, &ItemFamily::category);
    return family == std::end(ItemFamilies) ? nullptr : family;
}
