#include "screens/story/PanelPopupModeUnlocked.h"

#include "app/GameTypes.h"
#include "config/Localization.h"
#include "economy/XpLevels.h"
#include "engine/widgets/Layout.h"
#include "online/frontend/MachineSign.h"
#include "save/PlayerData.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"

LAYOUT_CLASS(PanelPopupModeUnlocked);

bool PanelPopupModeUnlocked::ShowModeUnlocked(PopupCallback callback) {
    auto& modes = PlayerData::Instance->m_XpLevels->levelUpModes;
    if (modes.empty() || !PopupManager::Instance) return false;
    eGameMode mode = modes.front();
    modes.erase(modes.begin());
    MenuEvents::OnModeAnnounced(mode);
    PopupManager::Open<PanelPopupModeUnlocked>(std::move(callback), "ModeUnlocked").ShowPopup(mode);
    return true;
}

void PanelPopupModeUnlocked::ShowPopup(eGameMode mode) {
    bool isEvent = mode == eGameMode::PVE_EVENT, isVersus = mode == eGameMode::PVP_EVENT;
    std::string key = isEvent ? "k_POP_MODE_EV_INFO" : isVersus ? "k_POP_MODE_PVP_INFO" : "k_POP_MODE_ALLIANCE_INFO";
    spriteMode->SetSprite(isEvent ? "NavEvents" : isVersus ? "NavVersus" : "NavAlliance");
    labelInfoTitle->SetText(Localize(key));
    for (std::size_t i = 0; i < labelInfo.size(); ++i)
        labelInfo[i]->SetText(Localize(key + "_" + std::to_string(i + 1)));
    labelOthers->SetText(isEvent ? "" : Localize("k_MACHINE_MEET", MachineSign::Letter()));
    Filled();
}

void PanelPopupModeUnlocked::Appear() { StartRoutine(DelayedUnlock()); }

Routine PanelPopupModeUnlocked::DelayedUnlock() {
    co_await RealSeconds(0.35f);
    vfxUnlock->PlayParticle();
    UISounds::Play("Badge_Unlock");
}
