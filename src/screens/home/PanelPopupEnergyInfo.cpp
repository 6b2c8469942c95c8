#include "screens/home/PanelPopupEnergyInfo.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/ItemTypes.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/ItemFamily.h"
#include "player/items/SeasonPass.h"
#include "screens/films/FilmReward.h"
#include "screens/items/ItemLook.h"
#include "screens/loot/ItemUse.h"
#include "shop/ItemShop.h"
#include "shop/adverts/Adverts.h"
#include "ui/AmountSteps.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuEnergyObject);
LAYOUT_CLASS(PanelPopupEnergyInfo);

namespace {

PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }

bool IsSold(eEnergyMode energy) {
    return energy == eEnergyMode::DEFAULT || GameSwitches::Now().m_allianceEnergyPurchaseEnabled;
}

std::string TextFor(eEnergyMode energy, std::string key) {
    if (energy == eEnergyMode::ALLIANCE_WAR) return Localize(key + "_WAR");
    return Localize(energy == eEnergyMode::ALLIANCE_EVENTS ? key + "_ALLIANCE" : key);
}

std::string PassBonus(eEnergyMode energy) {
    if (!SeasonPass::IsOwned() || energy == eEnergyMode::ALLIANCE_WAR) return "";
    const SeasonPassVariable& pass = GameVariables::Instance().m_SeasonPassVariable;
    float left = energy == eEnergyMode::DEFAULT ? pass.m_DefaultEnergyFastRecharge : pass.m_AllianceEnergyFastRecharge;
    return ", " + Localize("k_ENERGY_SEASON_PASS", FormatText("{0:0.##}", (1 - left) * 100));
}

}  // namespace

void PanelPopupEnergyInfo::Open(eEnergyMode energy) {
    auto& popup = PopupManager::Open<PanelPopupEnergyInfo>();
    popup._energy = energy;
    popup.ShowPopup();
}

void PanelPopupEnergyInfo::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    RestartRoutine("DelayedUpdateEnergy", DelayedUpdateEnergy());
}

void PanelPopupEnergyInfo::ShowPopup() {
    const ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(_energy);
    bool full = energy.EnergyFactor() >= 1;
    barDefaultEnergy->SetValue(std::min(energy.EnergyFactor(), 1.f));
    LabelDefaultEnergyCount->SetText(FormatText("{0}/{1}", energy.EnergyLevel(), energy.GetMaxEnergy()));
    int seconds = energy.m_waitSec < 1 ? energy.EnergyFillingSecs() : energy.m_waitSec;
    std::string next = Localize("k_ENERGY_NEXT", FormatText("{0:00}:{1:00}", seconds / 60, seconds % 60));
    // With a season pass, the text also says how much faster energy refills.
    labelDefaultTimer->SetText(full ? Localize("k_ENERGY_FULL") : next + PassBonus(_energy));
    labelTitle->SetText(TextFor(_energy, "k_ENERGY_TITLE"));
    labelUse->SetText(TextFor(_energy, "k_ENERGY_USE"));
    spriteEnergy->SetSprite(ItemLook::GetEnergyIcon(_energy));
    SetActive(buttonOther, GameSwitches::Now().AllianceModeValid());
    spriteOther->SetSprite(ItemLook::GetEnergyIcon(Other()));
    const ModeSpecificEnergy& other = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(Other());
    labelOther->SetText(FormatText("{0}/{1}", other.EnergyLevel(), other.GetMaxEnergy()));

    auto refresh = Callback<>(this, &PanelPopupEnergyInfo::Refilled);
    bool isOffered = false;
    for (auto [row, type] : {std::pair(unitObj.Get(), eEnergyRefillsTypes::ENERGY_REFILLS_UNITS),
                             std::pair(maxObj.Get(), eEnergyRefillsTypes::ENERGY_REFILLS_MAX)}) {
        if (full) row->Object().SetActive(false);
        else isOffered |= row->EnableItem(type, _energy, refresh);
    }
    int free = FreeUnits(full);
    adObj->SetActive(free > 0);
    lableFreeEnergy->SetText(Localize("k_ENERGY_UNITS", free));
    SetActive(labelNone, !full && !isOffered && free < 1);
    labelNone->SetKey(_energy == eEnergyMode::DEFAULT ? "k_ENERGY_NO_REFILL" : "k_ENERGY_NO_REFILL_ALLIANCE");
    gridRefills->Reposition();
    objLevel->transform.SetLocalPosition({0, full ? -190 : 0, 0});
    objLevel->transform.SetLocalScale(glm::vec3(full ? 1.3f : 1));
}

void PanelPopupEnergyInfo::Refilled() {
    const bool isFull = PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(_energy)->EnergyFactor() >= 1;
    if (isFull) ClosePopup(true);
    else ShowPopup();
}

eEnergyMode PanelPopupEnergyInfo::Other() const {
    return _energy == eEnergyMode::DEFAULT ? eEnergyMode::ALLIANCE_EVENTS : eEnergyMode::DEFAULT;
}

void PanelPopupEnergyInfo::OnButton_Other() {
    _energy = Other();
    ShowPopup();
}

Routine PanelPopupEnergyInfo::DelayedUpdateEnergy() {
    for (;; co_await Seconds(0.25)) ShowPopup();
}

int PanelPopupEnergyInfo::FreeUnits(bool full) const {
    if (full || _energy == eEnergyMode::ALLIANCE_EVENTS || _energy == eEnergyMode::ALLIANCE_WAR) return 0;
    ItemInfo refill = ItemFamily::Unit({eItemCategory::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS});
    return Adverts::Offer(Adverts::PLACEMENT_FREE_ENERGY) * refill.Value;
}

// The popup stays open if the player leaves the film, or still lacks energy after it: a refill may help.
void PanelPopupEnergyInfo::OnButton_Free() {
    int units = FreeUnits(false), refills = Adverts::Offer(Adverts::PLACEMENT_FREE_ENERGY);
    auto answer = [units, refills, mode = _energy, self = Ref(this)](bool seen) {
        if (!seen) return;
        ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(mode);
        energy.SetEnergyLevel(energy.EnergyLevel() + units);
        FilmReward::Given({eItemCategory::ENERGY_REFILLS, 0, -1, refills}, Localize("k_FILM_ENERGY", units));
        PanelMenuPlayerEvents::OnEnergyEffectEvent(mode);
        UISounds::Play("Purchased");
        if (self) self->Refilled();
    };
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_FREE_ENERGY, answer);
}

bool PanelMenuEnergyObject::EnableItem(eEnergyRefillsTypes type, eEnergyMode energy, Callback<> changed) {
    if (energy != _energy) _count = 1;
    _type = type, _energy = energy;
    _changed = std::move(changed);
    ItemInfo refill = ItemFamily::Unit({eItemCategory::ENERGY_REFILLS, type, energy});
    int held = Inventory().Count(refill);
    int most = Most(refill, held);
    _count = std::clamp(_count, 1, std::max(most, 1));
    objCount->SetActive(most > 1);
    labelCount->SetText(Localize("k_ENERGY_COUNT", _count, most));
    ShowSteps(*buttonLess, *buttonMore, _count, 1, most);
    Currency price = held > 0 || !IsSold(energy) ? Currency() : ItemShop::Price(refill, _count);
    bool isWhole = type == eEnergyRefillsTypes::ENERGY_REFILLS_MAX;
    if (isWhole && AreUnitsCheaper(price)) price = {};
    Object().SetActive(held > 0 || price.Valid());
    labelAmount->SetText(isWhole ? Localize("k_ENERGY_REFILL") : Localize("k_ENERGY_UNITS", refill.Value * _count));
    labelOwned->SetText(held > 0 ? Localize("k_ENERGY_OWNED", held, refill.QuantityMax) : "");
    labelDo->SetText(held > 0 ? Localize("k_BUTTON_USE") : FormatText("{0:n0}", price.Amount));
    SetActive(spriteCost, held < 1);
    if (held < 1) spriteCost->SetSprite(ItemLook::GetCurrencyIcon(price.Type, true));
    spriteButton->SetSprite(held > 0 ? "ButtonGold" : "ButtonBlue");
    labelDo->SetFont(held > 0 ? "buttonDark" : "button");
    return held > 0 || price.Valid();
}

// The largest number that makes sense: to use, as many as fill the bar; to buy, as many as the player can keep.
int PanelMenuEnergyObject::Most(const ItemInfo& refill, int held) const {
    if (held < 1) return ItemShop::Most(refill);
    if (_type == eEnergyRefillsTypes::ENERGY_REFILLS_MAX) return 1;
    return std::min(held, Missing(refill));
}

// How many refills of this kind would fill the bar.
int PanelMenuEnergyObject::Missing(const ItemInfo& refill) const {
    const ModeSpecificEnergy& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(_energy);
    int missing = energy.GetMaxEnergy() - energy.EnergyLevel();
    return (missing + refill.Value - 1) / std::max(refill.Value, 1);
}

bool PanelMenuEnergyObject::AreUnitsCheaper(const Currency& whole) const {
    ItemInfo unit =
        ItemFamily::Unit({eItemCategory::ENERGY_REFILLS, eEnergyRefillsTypes::ENERGY_REFILLS_UNITS, _energy});
    Currency units = ItemShop::Price(unit, Missing(unit));
    return units.Valid() && units.Type == whole.Type && units.Amount <= whole.Amount;
}

void PanelMenuEnergyObject::SetCount(int count) {
    _count = count;
    _changed();
}

void PanelMenuEnergyObject::OnButton_Select() {
    ItemInfo refill = ItemFamily::Unit({eItemCategory::ENERGY_REFILLS, _type, _energy});
    if (Inventory().Count(refill) > 0) {
        ItemUse::Use(refill, _count);
        return SetCount(1);
    }
    ItemShop::Buy(refill,
                  {this,
                   [this] {
                       UISounds::Play("Purchased");
                       _changed();
                       PanelTooltipEvents::ShowHint(spriteButton->Object(), Localize("k_ENERGY_BOUGHT"));
                   }},
                  _count);
}
