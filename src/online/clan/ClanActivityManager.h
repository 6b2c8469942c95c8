#pragma once
#include <cstdint>

#include "online/clan/QV_ClanActivities.h"
#include "online/service/QV_AsyncTopic.h"

// Asks regularly what is new in the player's alliance, but not during a fight.
class ClanActivityManager : public QV_AsyncTopic {
public:
    static inline Ref<ClanActivityManager> Instance;

    void Begin();  // starts to ask for news, once the player has joined an alliance or has signed in as a member
    void Stop();
    static void PauseClanActivityPolling() { isPaused_ = true; }
    static void ResumeClanActivityPolling() { isPaused_ = false; }
    void FetchNextActivities();
    bool IsActivitiesPolledOnce = false;
    static inline Event<const QV_ClanActivities::News&> OnClanActivitiesReceived;

private:
    void Created() override;
    void SignedOut() override { Stop(); }
    Routine Poll();
    void Receive(const List<QV_ClanActivity>& activities);

    // The next request asks for news since this time, in seconds since 1970; 0: the player has no alliance.
    std::int64_t since_ = 0;
    static inline bool isPaused_ = false;
};
