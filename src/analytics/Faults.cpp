#include "alliance/IngameAccess.h"
#include "analytics/Alliance.h"
#include "analytics/RewardTexts.h"
#include "config/GameSwitches.h"
#include "core/GameClock.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "progression/GoalEvents.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/AllianceSeasonRecord.h"
#include "progression/events/EventData.h"

// Reports that help the developers to find faults.

namespace QVA {
namespace {

// The first four values of a report: the event's name and id, the alliance it belongs to, and the player's own one.
Places League(const EventData& event) {
    return Places({{0, event.league ? event.league->name : ""},
                   {1, event.LeagueID()},
                   {2, event.clanId},
                   {3, OwnAlliance() ? OwnAlliance()->id : ""}},
                  Places::Record);
}

void ScoreSubmitMaxDelta(const EventData& event, double score) {
    Places places = League(event);
    Send("MAX_DELTA", places.Set(2, std::int64_t(score)).Set(3, event.maxDeltaScore));
}

void RewardDebugQVA(const EventData& season, const std::string& board, const std::string& trace) {
    if (season.mode == eGameMode::ALLIANCE_SEASONS && !board.empty())
        Send("AS_REWARDS_DEBUG", League(season).Set(4, board.substr(0, 5)).Set(5, trace));
}

std::string TraceOf(const EventData& season, double rank, bool isPaid) {
    const AllianceSeasonRecord& won = *PlayerProgressionData::Instance->m_AllianceSeasonData;
    return fmt::format("points {} rank {} paid {}", won.PointsIn(season.LeagueID()), rank, YesNo(isPaid));
}

void DisqualifiedForRewards(const EventData& event, const GoalEvents::PlaceOnBoard& place) {
    bool hasPlayed = PlayerProgressionData::Instance->m_AllianceSeasonData->HasFoughtIn(event.LeagueID());
    Send("DISQUALIFIED_REWARDS",
         League(event).Set(4, int(hasPlayed)).Set(5, int(place.score > 0)).Set(6, place.score).Set(7, place.rank));
    RewardDebugQVA(event, place.board, TraceOf(event, place.rank, false));
}

std::string TimesOf(std::int64_t start, std::int64_t end) {
    std::int64_t now = GameClock::Seconds();
    return fmt::format("TR {} DUR {} CT {} ST {} ET {}", end - now, start > 0 ? end - start : 0, now, start, end);
}

void AccessFailureQVA(const IngameAccess::Refusal& refusal) {
    const QV_ClanLock* held = refusal.held.Get();
    bool hasOwn = refusal.ownExpiry > 0;
    Send("ACCESS_FAILURE",
         Places({{0, QV_SignedIn::userName},
                 {1, QV_AsyncMultiplayer::DeviceID()},
                 {2, held ? TimesOf(held->startTimeStamp, held->expiryTimeStamp) : ""},
                 {3, hasOwn ? TimesOf(refusal.ownExpiry - IngameAccess::LockSeconds(), refusal.ownExpiry) : ""},
                 {4, held ? held->key : ""},
                 {5, refusal.code},
                 {6, refusal.why},
                 {7, held ? held->userName() : ""},
                 {8, hasOwn ? QV_SignedIn::userName : ""}},
                Places::Record));
}

template <class... Args>
void WhenWanted(const engine::Event<Args...>& moment, std::type_identity_t<std::function<void(Args...)>> told) {
    When(moment, [told = std::move(told)](Args... args) {
        if (GameSwitches::Now().m_DeveloperQVA) told(std::forward<Args>(args)...);
    });
}

const Topic faults([] {
    WhenWanted(GoalEvents::OnScoreRefused, ScoreSubmitMaxDelta);
    WhenWanted(GoalEvents::OnPlaceUnpaid, DisqualifiedForRewards);
    WhenWanted(GoalEvents::OnPlaceRewarded,
               [](EventData& event, const GoalEvents::PlaceOnBoard& place, const GoalEvents::Rewards&) {
                   if (event.mode == eGameMode::ALLIANCE_SEASONS)
                       RewardDebugQVA(event, place.board, TraceOf(event, place.rank, true));
               });
    WhenWanted(GoalEvents::OnPlaceWithoutPrize, [](const EventData& event, const GoalEvents::PlaceOnBoard& place) {
        RewardDebugQVA(event, place.board, TraceOf(event, place.rank, false));
    });
    When(IngameAccess::OnRefused, AccessFailureQVA);
    WhenWanted(ClanMembership::OnPlayerJoinedClanEvent, [](Ptr<QV_Clan>, bool) {
        if (const EventData* season = AllianceSeasonNow()) Send("SUBMIT_ZERO", League(*season));
    });
});

}  // namespace
}  // namespace QVA
