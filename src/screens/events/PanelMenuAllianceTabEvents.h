#pragma once
#include <string>

#include "engine/base/Event.h"

class QV_Clan;
enum class ClanPrivacy : int;

// What the player does on the alliance's screen. `PanelMenuAlliance` derives from it.
struct PanelMenuAllianceTabEvents {
    struct Search {
        std::string name, tag, members, country;
        ClanPrivacy privacy{};
    };
    static inline Event<const Search&> OnAllianceSearched;
    static inline Event<const QV_Clan&> OnAllianceShown;
    enum class Deed { Founded, Edited, AskedToJoin, Leaves, Dissolves };
    static inline Event<Deed, const QV_Clan&> OnAllianceDeed;
};
