/*
 * Finds the phase of each running event, drops what the alliance has recorded as told, and posts
 * the rest as messages. AnnounceEvents first tests the clan data at hand, then repeats the test
 * inside a change to the shared data, and posts only after that change is written. isAnnouncing_
 * bars a second run until the outcome is known.
 */
#include <algorithm>
#include <memory>

#include "alliance/AllianceMessage.h"
#include "alliance/AllianceNews.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Json.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_AsyncClanData.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_League.h"
#include "player/items/XpLevels.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

// One member's game tells the alliance when an event begins, is half over, or ends soon. The members' shared data
// records what was told last, so that no other game repeats it.

using State = eAllianceActivityCustomMessageState;
static constexpr const char* ToldLock = "ALLIANCE_EVENT_ACTIVITY_CLAN_LOCK";

// The event's phase; NONE if it began before the alliance was founded, because then it isn't news.
static State PhaseOf(const EventData& event, const QV_Clan& clan) {
    const bool isSeason = event.mode == eGameMode::ALLIANCE_SEASONS;
    const double end = double(event.league->endTimeStamp), length = end - double(event.league->startTimeStamp);
    // Share of the time that was left when the alliance was founded; above 1, the alliance is
    // older than the event and nothing is held back. An event from 1000 to 2000 and an alliance
    // founded at 1600 give 0.4, the half. At 1700 (0.3) the phase is still the same and becomes
    // NONE; at 1800 (0.2) the coming end is announced.
    const double atFirst = (end - double(clan.creationTime.UnixSeconds())) / length;
    State phase = EventPhases::Of(isSeason, (end - double(GameClock::Seconds())) / length);
    return atFirst <= 1 && phase == EventPhases::Of(isSeason, atFirst) ? State::NONE : phase;
}

static std::vector<AllianceMessage> PhasesNow(const QV_Clan& clan) {
    const ALLIANCE_DATA& rules = GameVariables::Instance().m_allianceData;
    std::vector<AllianceMessage> phases;
    for (auto [mode, isTold] : {std::pair(eGameMode::ALLIANCE_EVENT, rules.ShowEventActivities),
                                std::pair(eGameMode::ALLIANCE_RIVAL, rules.ShowEventActivities),
                                std::pair(eGameMode::ALLIANCE_SEASONS, rules.ShowSeasonActivities)})
        for (auto& event : EventManager::Instance->GetEvents(mode, QV_LeagueStatus::Started))
            if (State phase = PhaseOf(*event, clan); isTold && phase != State::NONE)
                phases.push_back({phase, event->LeagueID(), {event->league->name}});
    return phases;
}

static std::vector<AllianceMessage> Untold(const QV_Clan& clan) {
    std::vector<AllianceMessage> phases = PhasesNow(clan);
    std::erase_if(phases, [told = EventPhases::Read(clan.savedData.Find(EventPhases::Key))](auto& phase) {
        const int* last = told.Find(phase.league);
        // Relies on the enum listing an event's phases in order of time: with the half recorded,
        // start and half are dropped and the end passes.
        return last && *last >= Number(phase.state);
    });
    return phases;
}

void AllianceNews::AnnounceEvents() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    bool mayTell = clan && XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT);
    if (!mayTell || isAnnouncing_ || Untold(*clan).empty()) return;
    isAnnouncing_ = true;
    // Shared, because the change fills the list and `done` reads it, possibly after this method
    // has returned.
    auto news = std::make_shared<std::vector<AllianceMessage>>();
    QV_AsyncClanData::Instance->Change({.lock = ToldLock,
                                        .keys = {EventPhases::Key},
                                        .change =
                                            [news](const QV_Clan& now, TextMap& data) {
                                                // Replaces the old record, without events that are over.
                                                EventPhases::Told told;
                                                for (auto& phase : PhasesNow(now))
                                                    told[phase.league] = Number(phase.state);
                                                // Tested again on the clan passed in: if another
                                                // game was quicker, the list is empty, the data
                                                // stays as it is and nothing is posted.
                                                if (*news = Untold(now); !news->empty())
                                                    data[EventPhases::Key] = engine::PrintJson(told);
                                            },
                                        .done = {this, [this, news](ClanChange::Outcome outcome) {
                                                     isAnnouncing_ = false;
                                                     // Posting without a written record would let other
                                                     // games announce the same phase again. The flag is
                                                     // cleared for any outcome, so a later batch can
                                                     // retry.
                                                     if (outcome == ClanChange::Written)
                                                         for (const AllianceMessage& message : *news) message.Post();
                                                 }}});
}
