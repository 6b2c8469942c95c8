#include "screens/loot/ItemUse.h"

#include "config/Localization.h"
#include "core/BoostTypes.h"
#include "core/ItemCategory.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/Boosts.h"
#include "player/items/HealReviveKits.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"
#include "progression/SetItems.h"
#include "save/PlayerSaveData.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/Shelf.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

ModeSpecificEnergy& Energy(const ItemInfo& refill) {
    return *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode(refill.Subtype2));
}

bool FillsUp(const ItemInfo& refill) {
    return eEnergyRefillsTypes(refill.Subtype1) == eEnergyRefillsTypes::ENERGY_REFILLS_MAX;
}

auto EndedBy(const ItemInfo& item) {
    eBoostType type = BoostCollection::GetBoostByKey(eBoostID(item.Subtype1))->m_eBoostType;
    return Inventory().m_ItemsInventory->GetActiveBoostsOfTypes(ItemInventory::GetBoostTypesOverridden(type));
}
bool EndsAnother(const ItemInfo& item) {
    if (item.Item == eItemCategory::ENERGY_REFILLS) return false;
    return item.Item == eItemCategory::VERSUS_BOOST ? bool(Inventory().GetActiveVersusBoost()) : !EndedBy(item).empty();
}

std::string Question(const ItemInfo& item) {
    if (item.Item == eItemCategory::ENERGY_REFILLS)
        return Localize(FillsUp(item) ? "k_LOOT_USE_ENERGY" : "k_LOOT_USE_ENERGY_UNITS", Energy(item).EnergyLevel(),
                        Energy(item).m_MaxEnergyLevel, item.Value);
    if (item.Item != eItemCategory::VERSUS_BOOST) return ItemLook::GetDesc(item) + ItemUse::WhatEnds(item);
    return ItemLook::GetDesc(item) + (EndsAnother(item) ? "\n" + Localize("k_WARNING_VERSUS_BOOST_REPLACE") : "");
}

void UseBoost(const ItemInfo& item) {
    Ptr<TimedBoost> boost = Items().Equip(item);
    if (!boost) return;
    boost->Activate();
    Inventory().AddBoostToActiveCollection(boost);
    if (PopupManager::Instance->PopupActive()) return;
    PanelNotificationTextEvents::AttemptShowText(ItemLook::GetTitle(item) + ": " + ItemLook::GetDesc(item), 3);
}

void UseRefill(const ItemInfo& item, int count) {
    ModeSpecificEnergy& energy = Energy(item);
    if (!Items().Use(item, count)) return;
    energy.SetEnergyLevel(energy.EnergyLevel() + (FillsUp(item) ? energy.m_MaxEnergyLevel : item.Value * count));
    PanelMenuPlayerEvents::OnEnergyEffectEvent(energy.m_eModeType);
}

PopupTexts Texts(const ItemInfo& item) {
    bool endsAnother = EndsAnother(item);
    return {.title = ItemLook::GetTitle(item),
            .body = Question(item),
            .left = Localize("k_BUTTON_CANCEL"),
            .right = Localize("k_BUTTON_USE"),
            .enterSaysYes = !endsAnother,  // the Enter key uses the item, unless it would end a running boost
            .isDangerous = endsAnother,
            .inFront = true};
}

void Follow(PopUpBase& question, const ItemInfo& item) {
    auto follow = [&question, item](auto&&...) {
        if (!ItemUse::CanUse(item)) return PopupManager::Close(&question);
        PopupTexts texts = Texts(item);
        question.enterSaysYes = texts.enterSaysYes;
        question.ShowTexts(texts);
    };
    ModeSpecificEnergy::OnPlayerEnergyChangeEvent.Add(&question, follow);
    PlayerInventory::OnBoostsChangedEvent.Add(&question, follow);
}

}  // namespace

bool ItemUse::CanUse(const ItemInfo& item) {
    if (item.Item == eItemCategory::BOOSTS || item.Item == eItemCategory::VERSUS_BOOST)
        return Items().Count(item) > 0 && SetItems::Left(item) > 0;
    return item.Item == eItemCategory::ENERGY_REFILLS && Energy(item).EnergyLevel() < Energy(item).m_MaxEnergyLevel;
}

void ItemUse::Use(const ItemInfo& item, int count) {
    if (!CanUse(item)) return;  // the player may not need the item any more, since the question was open for a while
    UISounds::Play("Upgrade_Level");
    if (item.Item == eItemCategory::ENERGY_REFILLS) UseRefill(item, count);
    else UseBoost(item), SetItems::Note(item, 1);
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER, true);
    PlayerInventory::OnInventoryChangedEvent();
}

void ItemUse::Ask(const ItemInfo& item) {
    auto question = PopupManager::Ask("PanelPopupYesNo", "ItemUse", Texts(item), OnYes([item] { Use(item); }));
    if (question) Follow(*question, item);
}

std::string ItemUse::WhatEnds(const ItemInfo& boost) {
    auto ending = EndedBy(boost);
    auto title = [&](std::size_t i) {
        return ItemLook::GetTitle({ending[i]->m_ItemCategory, int(ending[i]->m_eBoostID), 0});
    };
    if (ending.empty()) return "";
    return "\n" + (ending.size() == 1 ? Localize("k_WARNING_BOOST_REPLACE_1", title(0))
                                      : Localize("k_WARNING_BOOST_REPLACE_2", title(0), title(1)));
}
