#pragma once
#include <string>

#include "engine/base/Event.h"

// Events and helpers for code that shows alliances.
struct AsyncAlliance {
    // The player has joined or left an alliance, or something about his alliance has changed.
    static inline Event<> OnAllianceChangedEvent;

    static bool CanAcceptClanJoinRequest();  // the player is one of the leaders
    // The number of an alliance's icon, "01" to "132", from its customData, or "01" when it has none. It is drawn
    // as one of 12 emblems on one of 11 colours: AllianceSign.
    static std::string ClanIcon(const std::string& customData);
    static constexpr int ICON_COUNT = 132;
    static constexpr const char* IconName = "IconName";  // key of the icon's name in customData
};
