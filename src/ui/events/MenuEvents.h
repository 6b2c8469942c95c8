#pragma once
#include <string_view>

#include "engine/base/Event.h"

class PopUpBase;
enum class PopupButtonClick : int;
enum class eGameMode : int;

// Tells what the player is doing in the menu.
struct MenuEvents {
    // The player opened a page of a screen. Both have names, such as "LOOT" and "INVENTORY".
    static inline Event<std::string_view, std::string_view> OnPageShown;
    static inline Event<eGameMode> OnModeAnnounced;  // a popup tells the player that this mode is unlocked
    // Raised for every popup, when it is created and when the player has answered it, before the answer takes effect.
    static inline Event<const PopUpBase&> OnPopupOpened;
    static inline Event<const PopUpBase&, PopupButtonClick> OnPopupAnswered;
};
