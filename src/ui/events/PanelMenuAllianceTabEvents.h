#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class QV_Clan;
enum class ClanPrivacy : int;

// The pages of the alliance screen. The last two are for players without an alliance.
ENUM(eAlliancePage, HOME, MEMBERS, CHAT, EVENTS, WAR, TREASURY, PRIVATE, JOIN, CREATE)

struct PanelMenuAllianceTabEvents {
    static inline Event<eAlliancePage> OnPageWantedEvent;  // opens a page, as if its tab had been pressed

    struct Search {
        std::string name, tag, members, country;
        ClanPrivacy privacy{};
    };
    static inline Event<const Search&> OnAllianceSearched;
    static inline Event<const QV_Clan&> OnAllianceShown;
    // Newer data of an alliance has arrived, for lists that still show old data.
    static inline Event<const QV_Clan&> OnAllianceLearnt;
    // The service reports that this alliance no longer exists.
    static inline Event<const std::string& /*id*/> OnAllianceGone;
    enum class Deed { Founded, Edited, AskedToJoin, Leaves, Dissolves };
    static inline Event<Deed, const QV_Clan&> OnAllianceDeed;
    static inline Event<> OnRankingPressed;
};
