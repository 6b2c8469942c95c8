#pragma once
#include <string>

#include "config/Localization.h"
#include "ui/PopupManager.h"

// Something that the player has to know before he goes on.
inline void TellInPopup(const std::string& title, const std::string& text) {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = title, .body = text, .center = Localize("k_BUTTON_OK"), .inFront = true});
}
