#pragma once
#include <string>

#include "online/records/QV_Types.h"

class QV_Session;
struct OBHistoryRecord;
struct OBSession;

// The player's fights against others, in the order in which they were added.
class QV_Sessions {
public:
    std::string userName;
    List<QV_Session> sessionList;
    List<QV_Session> newSessionList;  // added since ClearRecentSessionList

    // Changes the fight of that id in place, or puts a new one at that index (-1: the end). The index, or -1.
    int AddSession(const OBSession& session, int atIndex);
    int AddSession(const OBHistoryRecord& record, int atIndex);
    Ptr<QV_Session> GetSession(const std::string& sessionId) const;
    void CheckForRevengeTaken();  // marks the fights that a later one avenged
    const List<QV_Session>& RecentSessions() const { return newSessionList; }
    void ClearRecentSessionList() { newSessionList.clear(); }
    void Clear();

private:
    template <class Source>
    int Add(const Source& source, const std::string& id, int atIndex);
};
