#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class QV_ClanLock;

// A member of an alliance fights on one device at a time: before a fight, this one takes a lock that belongs to the
// account, and gives it back in the menu. It remembers the lock, so that a restart knows its own.
class IngameAccess : public engine::Tracked {
public:
    static IngameAccess& Instance();

    // Answers at once when no lock is needed. False: the player's account is fighting elsewhere, or nobody can be
    // asked.
    void GetAccess(Callback<bool> answer);
    void ReleaseAccess();
    bool IsBusy() const { return isBusy_; }
    static std::int64_t LockSeconds();  // that a lock is asked for

    struct Refusal {
        Ptr<QV_ClanLock> held;       // that the service knows of; none when it wasn't asked, or tells none
        std::int64_t ownExpiry = 0;  // of the lock that this device remembers; 0: none
        int code = -1;
        std::string why{};
    };
    static inline engine::Event<const Refusal&> OnRefused;

private:
    IngameAccess() = default;
    ~IngameAccess() { ExpireMark(); }
    static bool IsOurs(const QV_ClanLock& lock);
    bool isBusy_ = false;
};
