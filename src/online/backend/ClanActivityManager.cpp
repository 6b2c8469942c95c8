#include "online/backend/ClanActivityManager.h"

#include "core/GameClock.h"
#include "engine/scene/Loop.h"
#include "online/backend/OBClan.h"
#include "online/backend/OBManager.h"
#include "plugins/internet/Online.h"

namespace {

constexpr const char* NextPoll = "clan activities";
constexpr std::int64_t Overlap = 10;  // seconds that are asked for twice: the service's clock may be behind this one

struct Poll {
    Ptr<OBClan> clan;
    std::int64_t from = 0, lastFrom = 0;  // where the next question begins, and where the last one did
    bool paused = false;
    std::string tag;
} poll;

void Fetch(const std::string& tag) {
    if (!poll.from) poll.from = GameClock::Seconds();
    poll.lastFrom = poll.from;
    if (poll.clan) poll.clan->FetchActivities(poll.from, 0, OBManager::instance->clanActivityPollConfig.size, tag);
}

void Cycle() {
    if (!poll.paused) {
        Fetch(poll.tag);
        if (Online()) poll.from = GameClock::Seconds() - Overlap;
    }
    OBManager::instance->CallLater(NextPoll, float(OBManager::instance->clanActivityPollConfig.interval), Cycle);
}

void Begin(Ptr<OBClan> clan, const std::string& tag) {
    static const bool resets = (engine::OnReset([] { poll = {}; }), true);
    (void)resets;
    poll.clan = clan, poll.paused = false;
    if (ClanActivityManager::IsRunning() || !OBManager::instance) return;
    poll.tag = tag;
    Cycle();
}

void AskAgainFromLast() {
    if (poll.lastFrom) poll.from = poll.lastFrom;
}

}  // namespace

bool ClanActivityManager::IsRunning() { return OBManager::instance && OBManager::instance->IsCallPending(NextPoll); }

void ClanActivityManager::StartActivityPoll(Ptr<OBClan> clan, std::int64_t since, const std::string& tag) {
    poll.from = since;
    Begin(clan, tag);
}
void ClanActivityManager::ResumeActivityPoll(Ptr<OBClan> clan, const std::string& tag) {
    AskAgainFromLast();
    Begin(clan, tag);
}
void ClanActivityManager::PauseActivityPoll() { poll.paused = true; }
void ClanActivityManager::StopActivityPoll() {
    if (OBManager::instance) OBManager::instance->CancelCall(NextPoll);
}
void ClanActivityManager::FetchNextActivities(const std::string& tag) {
    if (OBManager::instance) Fetch(tag);
}
void ClanActivityManager::OnError() {
    if (IsRunning()) AskAgainFromLast();
}
