#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class QV_Clan;
enum class ClanPrivacy : int;

// The pages of the alliance's screen, a tab each. The last two are for who has none.
ENUM(eAlliancePage, HOME, MEMBERS, CHAT, EVENTS, WAR, TREASURY, PRIVATE, JOIN, CREATE)

// What the player does on the alliance's screen. `PanelMenuAlliance` derives from it.
struct PanelMenuAllianceTabEvents {
    static inline Event<eAlliancePage> OnPageWantedEvent;  // of an open screen, as if its tab had been pressed

    struct Search {
        std::string name, tag, members, country;
        ClanPrivacy privacy{};
    };
    static inline Event<const Search&> OnAllianceSearched;
    static inline Event<const QV_Clan&> OnAllianceShown;
    static inline Event<const QV_Clan&> OnAllianceLearnt;           // a list may show something older
    static inline Event<const std::string& /*id*/> OnAllianceGone;  // the service has told him so
    enum class Deed { Founded, Edited, AskedToJoin, Leaves, Dissolves };
    static inline Event<Deed, const QV_Clan&> OnAllianceDeed;
    static inline Event<> OnRankingPressed;
};
