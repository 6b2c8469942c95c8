#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class InboxMessage;

ENUM(eSocialState, NONE = -1, INBOX, FRIENDS, INVITES, CHAT)

struct PanelMenuSocialEvents {
    static Event<eSocialState> OnSocialAttemptChangeStateEvent;
    // Shows the message whose id begins with this text, or does so when the inbox opens. An empty text cancels that.
    static inline Event<const std::string&> OnMessageWantedEvent;
    static inline Event<const std::string& /*user name; empty: the player's own*/> OnProfileWantedEvent;

    static inline Event<const InboxMessage&> OnMessageShown;
    static inline Event<const InboxMessage&, bool /*all gifts at once*/> OnMessageClaimed;
    static inline Event<const InboxMessage&, bool /*true: followed its link, false: deleted*/> OnMessageLeft;
};
