#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class QV_ClanLock;

// Lets a member of an alliance fight on one device at a time. Before a fight, this device takes a lock that belongs to
// the account, and gives it back in the menu.
class IngameAccess : public engine::Tracked {
public:
    static IngameAccess& Instance();

    // False: the account is fighting on another device, or there is no network. After any other error, the player can
    // fight. If a request already runs, its result goes to the latest `answer` only.
    void GetAccess(Callback<bool> answer);
    void ReleaseAccess();
    bool IsBusy() const { return isBusy_; }
    static std::int64_t LockSeconds();

    struct Refusal {
        Ptr<QV_ClanLock> held;       // the lock that the service knows of; null if it tells none
        std::int64_t ownExpiry = 0;  // end of the lock that this device remembers; 0: none
        int code = -1;
        std::string why{};
    };
    static inline engine::Event<const Refusal&> OnRefused;

private:
    IngameAccess() = default;
    ~IngameAccess() { ExpireMark(); }
    static bool IsOurs(const QV_ClanLock& lock);
    bool isBusy_ = false;
    Callback<bool> answer_;
};
