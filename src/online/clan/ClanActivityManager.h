#pragma once
#include <cstdint>

#include "online/clan/QV_ClanActivities.h"
#include "online/service/QV_AsyncTopic.h"

// Asks every half minute what is new in the player's alliance, and takes it into its record. A stretch of time whose
// answer was lost is asked for again.
class ClanActivityManager : public QV_AsyncTopic {
public:
    static inline Ref<ClanActivityManager> Instance;

    void Begin();  // the player is a member now
    void Stop();
    static void PauseClanActivityPolling() { isPaused_ = true; }  // during a fight
    static void ResumeClanActivityPolling() { isPaused_ = false; }
    void FetchNextActivities();           // at once
    static void TellNews();               // the player has done something: all members ask at once
    bool IsActivitiesPolledOnce = false;  // since the player is a member
    static inline Event<const QV_ClanActivities::News&> OnClanActivitiesReceived;

private:
    void SignedOut() override { Stop(); }
    Routine Poll();
    void Receive(const List<QV_ClanActivity>& activities);

    std::int64_t since_ = 0;  // where the next question begins; 0: he is no member
    static inline bool isPaused_ = false;
};
