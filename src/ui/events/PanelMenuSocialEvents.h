#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class InboxMessage;

ENUM(eSocialState, NONE = -1, INBOX, FRIENDS, INVITES, CHAT)

// Events of the screen with messages and friends.
struct PanelMenuSocialEvents {
    static Event<eSocialState> OnSocialAttemptChangeStateEvent;
    // Opens the message whose id begins with this text; empty for any.
    static inline Event<const std::string&> OnMessageWantedEvent;
    static inline Event<const std::string& /*user name; empty: the player's own*/> OnProfileWantedEvent;

    // What the player does with a message.
    static inline Event<const InboxMessage&> OnMessageShown;
    // The player has taken the message's gift.
    static inline Event<const InboxMessage&, bool /*all gifts at once*/> OnMessageClaimed;
    static inline Event<const InboxMessage&, bool /*true: followed its link, false: deleted*/> OnMessageLeft;
};
