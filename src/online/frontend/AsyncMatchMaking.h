#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Session;
class QV_User;

// Opponents for the versus screens, one at a time: a search brings several, and the next one costs no request.
class AsyncMatchMaking : public engine::Tracked {
public:
    static inline const std::string TagPvPRivals = "pvpsession";  // of the result of such a fight
    static inline Event<Ptr<QV_User> /*none: nobody was found*/, const std::string& /*mode*/> MatchMakingSuccessEvent;

    AsyncMatchMaking();
    ~AsyncMatchMaking() { ExpireMark(); }

    // The mode "rivals" always searches anew.
    void FindMatch(int limit, const TextMap& query, const std::string& mode);
    void ClearOpponentUserList() { opponents_.clear(); }

private:
    void Offer(const std::string& mode);
    void TellOfRaid(const List<QV_Session>& history);
    std::int64_t raidsTold_ = 0;  // until when
    List<QV_User> opponents_;
    Ptr<QV_User> current_;
};
