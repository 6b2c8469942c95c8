#pragma once
#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_User;

// Opponents for the versus screens, one at a time: a search brings several, and the next one costs no request.
class AsyncMatchMaking : public engine::Tracked, public OneARun<AsyncMatchMaking> {
public:
    using Found = Callback<Ptr<QV_User> /*none: nobody was found*/>;

    AsyncMatchMaking();
    ~AsyncMatchMaking() { ExpireMark(); }
    void FindMatch(int limit, const TextMap& query, Found found);
    void ClearOpponentUserList() { opponents_.clear(); }  // the next search is for another team

private:
    void TellOfRaids();
    List<QV_User> opponents_;  // the first one was offered last
    int searches_ = 0;
};
