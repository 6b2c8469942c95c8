#pragma once
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class InboxMessage;

ENUM(eSocialState, NONE = -1, INBOX, FRIENDS, INVITES, CHAT)

// What the screen of messages is told, without its widgets.
struct PanelMenuSocialEvents {
    static Event<eSocialState> OnSocialAttemptChangeStateEvent;
    static inline Event<const std::string&> OnMessageWantedEvent;  // whose id begins so; empty: any

    // What the player does with a message.
    static inline Event<const InboxMessage&> OnMessageShown;
    static inline Event<const InboxMessage&, bool /*with all others*/> OnMessageClaimed;  // its gift is his
    static inline Event<const InboxMessage&, bool /*where it leads, else away*/> OnMessageLeft;
};
