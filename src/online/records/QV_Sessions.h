#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Session;

// The history of the player's fights against others, mostly with the newest first.
class QV_Sessions {
public:
    std::string userName;
    List<QV_Session> sessionList;
    static inline Event<> OnChangedEvent;

    void AddSession(Ptr<QV_Session> session, bool atFront);  // if the fight is known already, updates it
    Ptr<QV_Session> GetSession(const std::string& sessionId) const;
    void CheckForRevengeTaken();  // marks fights that a later one has avenged
    void Clear() { *this = {}; }
};
