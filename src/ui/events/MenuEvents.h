#pragma once
#include <string_view>

#include "engine/base/Event.h"

class PopUpBase;
enum class PopupButtonClick : int;
enum class eGameMode : int;

// Where the player is in the menu, for whoever follows him.
struct MenuEvents {
    // Another page of a screen, both by their names: "LOOT", "INVENTORY".
    static inline Event<std::string_view, std::string_view> OnPageShown;
    static inline Event<eGameMode> OnModeAnnounced;  // he may play it from now on
    // Each popup, when it is made, and when the player answers it: that has no effect yet.
    static inline Event<const PopUpBase&> OnPopupOpened;
    static inline Event<const PopUpBase&, PopupButtonClick> OnPopupAnswered;
};
