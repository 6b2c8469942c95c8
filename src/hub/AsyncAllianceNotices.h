#pragma once
#include "engine/base/Event.h"

class QV_Clan;

// Puts invitations of alliances into the player's inbox.
class AsyncAllianceNotices : public engine::Tracked {
public:
    static inline Event<const QV_Clan&> OnInvitedEvent;
    AsyncAllianceNotices();
    ~AsyncAllianceNotices() { ExpireMark(); }
};
