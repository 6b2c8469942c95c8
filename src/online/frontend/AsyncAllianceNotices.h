#pragma once
#include "alliance/AsyncAlliance.h"

// Tells the player how what he asked of an alliance ended, on whatever screen he asked.
class AsyncAllianceNotices : public engine::Tracked {
public:
    using API = AsyncAlliance::AllianceAPIs;
    AsyncAllianceNotices();
    ~AsyncAllianceNotices() { ExpireMark(); }
    static void Wait(API request);  // shows that we wait, until its answer came

private:
    static void OnAnswer(const AllianceServerRespond& answer);
    static inline API awaited_ = API::None;
};
