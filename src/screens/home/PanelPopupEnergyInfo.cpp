#include "screens/home/PanelPopupEnergyInfo.h"

#include "characters/PlayerInventory.h"
#include "config/Localization.h"
#include "economy/EnergyRefills.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"
#include "save/PlayerModeEnergy.h"
#include "screens/loot/ItemUse.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupEnergyInfo);

namespace {

PlayerInventory& Inventory() { return *PlayerData::Instance->m_PlayerInventory; }
ModeSpecificEnergy& Energy() {
    return *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
}

}  // namespace

void PanelPopupEnergyInfo::Open() {
    if (!PopupManager::Instance) return;
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupEnergyInfo>("PanelPopupEnergyInfo", "", {});
    if (!popup) return;
    UISounds::Play("Popup");
    popup->ShowPopup();
}

void PanelPopupEnergyInfo::CompleteEnablePanel() {
    PopUpBase::CompleteEnablePanel();
    RestartRoutine("DelayedUpdateEnergy", DelayedUpdateEnergy());
}

void PanelPopupEnergyInfo::ShowPopup() {
    const ModeSpecificEnergy& energy = Energy();
    bool full = energy.EnergyFactor() >= 1;
    barDefaultEnergy->SetValue(std::min(energy.EnergyFactor(), 1.f));
    LabelDefaultEnergyCount->SetText(FormatText("{0}/{1}", energy.EnergyLevel(), energy.GetMaxEnergy()));
    int seconds = energy.m_waitSec < 1 ? energy.EnergyFillingSecs() : energy.m_waitSec;
    labelDefaultTimer->SetText(
        full ? Localize("k_ENERGY_FULL")
             : Localize("k_ENERGY_NEXT", FormatText("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60)));

    auto units = Inventory().GetEnergyRefills(eEnergyRefillsTypes::ENERGY_REFILLS_UNITS, eEnergyMode::DEFAULT);
    int few = units ? units->Quantity() : 0;
    int whole = Inventory().GetEnergyRefillsCount(eEnergyRefillsTypes::ENERGY_REFILLS_MAX, eEnergyMode::DEFAULT);
    buttonUnits->SetActive(few > 0 && !full);
    if (units) labelUnits->SetText("+" + std::to_string(units->m_EnergyRefillsRef->m_EnergyUnits));
    labelUnitsOwned->SetText("x" + std::to_string(few));
    buttonMax->SetActive(whole > 0 && !full);
    labelMaxOwned->SetText("x" + std::to_string(whole));
    objNone->SetActive(few + whole < 1 && !full);
    gridRefills->Reposition();
}

Routine PanelPopupEnergyInfo::DelayedUpdateEnergy() {
    for (;; co_await Seconds(0.25)) ShowPopup();
}

void PanelPopupEnergyInfo::OnButton_Units() { Use(eEnergyRefillsTypes::ENERGY_REFILLS_UNITS); }
void PanelPopupEnergyInfo::OnButton_Max() { Use(eEnergyRefillsTypes::ENERGY_REFILLS_MAX); }

void PanelPopupEnergyInfo::Use(eEnergyRefillsTypes type) {
    auto refill = Inventory().GetEnergyRefills(type, eEnergyMode::DEFAULT);
    if (InTransition() || !refill) return;
    ItemUse::Use(refill->Info());
    ShowPopup();
}
