#pragma once
#include "engine/base/Enum.h"
#include "engine/base/Event.h"

ENUM(eSocialState, NONE = -1, INBOX, INVITES, CHAT)

// What the screen of messages is told, without its widgets.
struct PanelMenuSocialEvents {
    static Event<eSocialState> OnSocialAttemptChangeStateEvent;
};
