#pragma once
#include "engine/base/Event.h"

// Brings the alliances' invitations into the player's inbox.
class AsyncAllianceNotices : public engine::Tracked {
public:
    AsyncAllianceNotices();
    ~AsyncAllianceNotices() { ExpireMark(); }
};
