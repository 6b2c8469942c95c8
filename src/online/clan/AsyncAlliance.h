#pragma once
#include <string>

#include "engine/base/Event.h"

struct AsyncAlliance {
    static inline Event<> OnAllianceChangedEvent;

    static bool CanAcceptClanJoinRequest();
    // The number of an alliance's icon, "01" to "132", from its customData, or "01" when it has none.
    static std::string ClanIcon(const std::string& customData);
    static constexpr int ICON_COUNT = 132;
    static constexpr const char* IconName = "IconName";
};
