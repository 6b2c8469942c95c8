#include "fight/hud/PanelGameSpecial.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"

LAYOUT_CLASS(PanelGameSpecial);

void PanelGameSpecial::InitializePanel() {
    InitSpecials(FightSetup::Current().matchType);
    energyPlayer->InitEnergy(true), energyOpponent->InitEnergy(false);
    OnSpecialResetEvent.Add(this, &PanelGameSpecial::OnSpecialReset);
    OnSpecialReversalEvent.Add(this, &PanelGameSpecial::OnSpecialReversal);
    OnSpecialShowEvent.Add(this, &PanelGameSpecial::OnSpecialShow);
    OnToggleCinematicEvent.Add(this,
                               [this](bool on, float seconds) { TweenAlpha::Begin(&Object(), seconds, on ? 0 : 1); });
}

void PanelGameSpecial::DestroyPanel() {
    OnSpecialResetEvent.RemoveAll(this), OnSpecialReversalEvent.RemoveAll(this);
    OnSpecialShowEvent.RemoveAll(this), OnToggleCinematicEvent.RemoveAll(this);
}

void PanelGameSpecial::PrepareEnablePanel(bool) { RestartRoutine("DelayedUpdateSpecial", DelayedUpdateSpecial()); }

void PanelGameSpecial::InitSpecials(eMatchType match) {
    for (bool player : {true, false}) {
        auto& grid = player ? gridSpecials : gridSpecialsOpponent;
        auto& list = player ? specialObjects : specialOpponentObjects;
        for (int i = 0; i < INIT_SPECIALS; ++i) {
            auto* special = Layout::Create<PanelGameSpecialObject>(
                player ? "03_UI_Assets/Prefabs/Game/PanelGameSpecialObject"
                       : "03_UI_Assets/Prefabs/Game/PanelGameSpecialOpponentObject",
                &grid->Object());
            if (!special) return Log::Error("Fight", "No special object!");
            special->Object().name = (player ? "Special_" : "SpecialOpponent_") + std::to_string(i);
            special->InitSpecial(i, eButton(int(eButton::MOVE_1) + i), player, match);
            list.push_back(special);
        }
    }
    bool melee = match == eMatchType::MELEE || match == eMatchType::SPECIAL_8;
    energyPlayer->SetColor(melee ? colorEnergyMelee : colorEnergyDefault);
}

PanelGameSpecialObject* PanelGameSpecial::GetSpecialObject(int i) const {
    return i >= 0 && i < int(specialObjects.size()) ? specialObjects[std::size_t(i)].Get() : nullptr;
}
int PanelGameSpecial::GetSpecialCount() const {
    return int(std::ranges::count_if(specialObjects, [](auto& special) { return special->Ready(); }));
}

void PanelGameSpecial::OnSpecialReset(bool player, bool opponent) {
    for (auto& special : specialObjects)
        if (player) special->ReversalSpecial(0);
    for (auto& special : specialOpponentObjects)
        if (opponent) special->ReversalSpecial(0);
    if (Object().IsActiveInScene()) RestartRoutine("DelayedUpdateSpecial", DelayedUpdateSpecial());
}

void PanelGameSpecial::OnSpecialReversal(eButton button, float seconds) {
    if (button < eButton::MOVE_1 || button > eButton::MOVE_3) {
        for (auto& special : specialObjects) special->ReversalSpecial(0);
        return;
    }
    for (auto* list : {&specialObjects, &specialOpponentObjects})
        for (auto& special : *list) special->HideButton();
    for (auto& special : specialObjects)
        if (special->Map() == button) special->ReversalSpecial(seconds);
}

void PanelGameSpecial::OnSpecialShow(bool show, int side) {
    if (side != 2) SetActive(gridSpecials, show);
    if (side != 1) SetActive(gridSpecialsOpponent, show);
}

// The energy is the gauge of the robot in the ring. It stands still while a special move is shown.
Routine PanelGameSpecial::DelayedUpdateSpecial() {
    ZELTTagManager& teams = ZELTTagManager::Current();
    while (teams.GetActivePlayerControlScript() && teams.GetActiveOpponentControlScript()) {
        for (bool player : {true, false}) {
            auto* robot = player ? teams.GetActivePlayerControlScript() : teams.GetActiveOpponentControlScript();
            if (!robot || robot->isInCenamaticActionOrReaction()) continue;
            PanelGameSpecialEnergyObject& bar = player ? *energyPlayer : *energyOpponent;
            float energy = robot->battleGauge->BattleMeterBarValue() * bar.MaxEnergy();
            for (auto& special : player ? specialObjects : specialOpponentObjects) special->UpdateSpecial(energy);
            bar.UpdateEnergy(energy);
        }
        co_await NextFrame();
    }
}
