#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Session;

// The player's fights against others, in the order in which they were added.
class QV_Sessions {
public:
    std::string userName;
    List<QV_Session> sessionList;
    static inline Event<> OnChangedEvent;  // his history has come, or there was a fight

    void AddSession(Ptr<QV_Session> session, bool atFront);  // one that is known changes in place
    Ptr<QV_Session> GetSession(const std::string& sessionId) const;
    void CheckForRevengeTaken();  // after an addition: marks the fights that a later one avenged, and tells of it
    void Clear() { *this = {}; }
};
