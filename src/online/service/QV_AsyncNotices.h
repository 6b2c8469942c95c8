#pragma once
#include "online/service/QV_AsyncTopic.h"

struct OBNotificationMessage;

// The player's mailbox, and notices to other players.
class QV_AsyncNotices : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncNotices> Instance;

    void StartPollingNotifications(int seconds, Tag tag);
    void StopPollingNotifications();
    void PollNotificationsOnce(Tag tag);
    bool IsPollNotificationsActive = false;
    void RegisterDeviceToken(Text token, Tag tag);

    static inline Event<> OnNotificationPollCalledOnce;  // the first answer after a login
    static inline SuccessEvent<> OnRegisterDeviceTokenSuccessEvent, OnUnRegisterDeviceTokenSuccessEvent,
        OnPostNotificationSuccessEvent;
    static inline FailureEvent OnRegisterDeviceTokenFailureEvent, OnUnRegisterDeviceTokenFailureEvent,
        OnPostNotificationFailureEvent;

    void Created() override;

private:
    void SignedOut() override;
    void BrokenOff(const OBException& error, const QV_Route& route) override;
    void OnReceived(const List<OBNotificationMessage>& messages, const QV_Route& route);
    bool Read(const List<OBNotificationMessage>& messages, Tag tag);  // whether it asked for leagues

    bool pollInProgress_ = false;  // one that somebody waits for
    bool polledOnce_ = false;
};
