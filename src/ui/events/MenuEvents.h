#pragma once
#include <string_view>

#include "engine/base/Event.h"

class PopUpBase;
enum class PopupButtonClick : int;
enum class eGameMode : int;

struct MenuEvents {
    // The arguments are the names of a screen and its page, such as "LOOT" and "INVENTORY".
    static inline Event<std::string_view, std::string_view> OnPageShown;
    static inline Event<eGameMode> OnModeAnnounced;  // a popup tells the player that this mode is unlocked
    // `OnPopupAnswered` is raised before the answer takes effect.
    static inline Event<const PopUpBase&> OnPopupOpened;
    static inline Event<const PopUpBase&, PopupButtonClick> OnPopupAnswered;
};
