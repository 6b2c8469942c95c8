#include "OnService.h"

#include "economy/XpLevels.h"
#include "engine/widgets/UIInput.h"
#include "save/PlayerData.h"
#include "ui/PopupManager.h"

bool OnService::OpenEvents() {
    if (!Start()) return false;
    XpLevels& levels = *PlayerData::Instance->m_XpLevels;
    levels.AddXp(int(levels.GetXpRequired(levels.m_CurrentXpLevel, 8)));
    levels.CacheXpLevelUp();  // as if it had been told
    if (!PressEvents()) return false;
    if (ShownWithin("PanelPopupLogin", 3)) {
        engine::RunFrames(30);
        UIInput::Selected()->Type("Rusty");
        if (!Press("PanelPopupLogin", "OnButton_Create")) return false;
    }
    return ShownWithin("PanelMenuEventsObject", 30);
}
bool OnService::PressEvents() {
    auto isFree = [this] {
        PopupManager::Instance->AttemptClosePopup();  // of the levels
        return ui.CanPress("PanelMenuNavigation", "Nav_4");
    };
    return RunUntil(isFree, 20) && ui.Press("PanelMenuNavigation", "Nav_4");
}
