#pragma once
#include <string>
#include <vector>

#include "online/service/QV_AsyncTopic.h"

struct OBNotificationMessage;

// The player's mailbox, asked again and again.
class QV_AsyncNotices : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncNotices> Instance;

    void StartPollingNotifications();
    void StopPollingNotifications();
    void PollNotificationsOnce();
    bool IsPollNotificationsActive = false;
    bool HasRead() const { return isRead_; }  // since the login: what was done to him meanwhile is known

    static inline Event<const OBNotificationMessage&> OnNoticeEvent;

    void Created() override;

private:
    void SignedOut() override;
    void Repeat();
    void Poll();
    void OnReceived(const std::vector<OBNotificationMessage>& messages);
    bool Read(const std::vector<OBNotificationMessage>& messages);  // whether it asked for leagues

    bool isAsked_ = false, isWanted_ = false;  // a poll is under way; and there may be more since it began
    std::string askedAs_;                      // its id, also of the last one while its answer is lost
    bool isRead_ = false;                      // there was an answer since the login
};
