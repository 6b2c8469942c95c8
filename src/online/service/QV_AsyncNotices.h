#pragma once
#include <string>
#include <vector>

#include "online/service/QV_AsyncTopic.h"

struct OBNotificationMessage;

// The player's mailbox, which is checked at regular intervals, but not during a fight.
class QV_AsyncNotices : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncNotices> Instance;

    void StartPollingNotifications();
    void StopPollingNotifications();
    void PollNotificationsOnce();
    bool IsPollNotificationsActive = false;
    bool HasRead() const { return isRead_; }

    static inline Event<const OBNotificationMessage&> OnNoticeEvent;

    void Created() override;

private:
    void SignedOut() override;
    void Repeat();
    void Poll();
    void OnReceived(const std::vector<OBNotificationMessage>& messages);
    // True if the messages made the game request the leagues.
    bool Read(const std::vector<OBNotificationMessage>& messages);

    bool isAsked_ = false, isWanted_ = false;
    std::string askedAs_;  // id of the request, kept for a retry while its answer is lost
    bool isRead_ = false;
};
