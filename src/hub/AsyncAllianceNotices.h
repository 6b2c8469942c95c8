#pragma once
#include "engine/base/Event.h"

class QV_Clan;

// Brings the alliances' invitations into the player's inbox.
class AsyncAllianceNotices : public engine::Tracked {
public:
    static inline Event<const QV_Clan&> OnInvitedEvent;  // the inbox has it
    AsyncAllianceNotices();
    ~AsyncAllianceNotices() { ExpireMark(); }
};
