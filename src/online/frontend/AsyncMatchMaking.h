#pragma once
#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_User;

// Finds opponents for versus fights, and tells the player of attacks on the defence team.
class AsyncMatchMaking : public engine::Tracked, public OneARun<AsyncMatchMaking> {
public:
    using Found = Callback<Ptr<QV_User> /*null: nobody was found*/>;

    AsyncMatchMaking();
    ~AsyncMatchMaking() { ExpireMark(); }
    void FindMatch(int limit, const TextMap& query, Found found);
    void ClearOpponentUserList() { opponents_.clear(); }

private:
    void TellOfRaids();
    List<QV_User> opponents_;  // opponents from the last search that are left; the player is offered the first one now
    int searches_ = 0;
};
