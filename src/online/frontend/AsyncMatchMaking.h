#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Session;
class QV_User;

// Opponents for the versus screens, one at a time: a search brings several, and the next one costs no request. Outcomes
// are told by AsyncMessageManager.
class AsyncMatchMaking : public engine::Tracked {
public:
    static inline const std::string TagPvPRivals = "pvpsession";

    AsyncMatchMaking();
    ~AsyncMatchMaking() { ExpireMark(); }

    // The mode "rivals" always searches anew.
    void FindMatch(int limit, const TextMap& query, const std::string& mode);
    void FindMatch(const std::string& userName);  // that very player
    const Ptr<QV_User>& CurrentOpponent() const { return current_; }
    void RemoveCurrentOpponentUserInList();
    void ClearOpponentUserList() { opponents_.clear(); }

    void TakeRevenge(Ptr<QV_Session> lost, bool looping, const std::string& tag);
    void SendCurrentSession(const std::string& tag);  // for TagPvPRivals only
    Ptr<QV_Session> currentSession;
    List<QV_Session> sessionList;  // the player's history, as the last answer brought it

private:
    void Offer(const std::string& mode);
    void TellOfRaid();
    std::int64_t raidsTold_ = 0;  // until when
    List<QV_User> opponents_;
    Ptr<QV_User> current_;
};
