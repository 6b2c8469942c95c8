#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Ptr.h"

class OBClan;

// Asks again and again what is new in one alliance, as often as OBManager::clanActivityPollConfig says. A stretch of
// time whose answer was lost is asked for again, so an activity may come twice.
class ClanActivityManager {
public:
    static void StartActivityPoll(Ptr<OBClan> clan, std::int64_t since, const std::string& tag);  // since 0: now
    static void ResumeActivityPoll(Ptr<OBClan> clan, const std::string& tag);  // from where it last asked
    static void PauseActivityPoll();
    static void StopActivityPoll();
    static void FetchNextActivities(const std::string& tag);  // at once, beside the rhythm
    static void OnError();                                    // of any call to the service
    static bool IsRunning();
};
