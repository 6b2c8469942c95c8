// The events' records in the player's save. Each one is "mode~time~{...}".
#include <algorithm>

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "core/GameClock.h"
#include "core/SaveChanges.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncLeagues.h"
#include "progression/events/EndedEvents.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"

namespace {

struct EventRecord {
    std::int64_t time = 0;
    std::string payload;  // from the first brace on, because names inside may contain any character

    explicit EventRecord(const std::string& text) {
        std::size_t brace = text.find('{');
        if (brace == text.npos) return;
        payload = text.substr(brace);
        std::vector<std::string> head = Split(text.substr(0, brace), '~');
        if (head.size() > 1) time = ParseLong(Trim(head[1]));
    }
};

// Whether the service still counts the player as taking part in this event.
bool StillTakesPart(const std::string& leagueId) {
    return QV_SignedIn::isPlayerValid() &&
           std::ranges::any_of(QV_SignedIn::Player()->existingLeagues, [&](auto& taken) {
               std::string id;
               TextMap boards;
               QV_Player::GetLeagueDecoded(taken.second, id, boards);
               return id == leagueId;
           });
}

}  // namespace

void EventData::SaveProgress(bool bForceLocal, const Callback<bool>& saved) {
    if (!EventManager::Instance || LeagueID().empty()) return;
    if (clanId.empty()) clanId = QV_SignedIn::ClanId();
    // The time must grow with each save, even after a wrong clock.
    SaveTimestamp = std::max(GameClock::Seconds(), SaveTimestamp + 1);
    std::string record = fmt::format("{}~{}~{}", Number(mode), SaveTimestamp, GetSaveProgressData().Print());
    EventManager::Instance->CacheData(*this, record);
    SaveChanges::Changed(SaveChanges::EXISTING_EVENT_DATA, bForceLocal);
    if (saved && QV_SignedIn::isPlayerValid())
        QV_SignedIn::Player()->UpdateExistingEventsData(LeagueID(), record, saved);
}

// Hours for which a record stays after the event's end.
static std::int64_t KeptHours(eGameMode mode) {
    switch (mode) {
        case eGameMode::PVP_EVENT:
        case eGameMode::QUEST:
            return GameSwitches::Now().m_FinishedEventShownHours;
        case eGameMode::ALLIANCE_EVENT:
        case eGameMode::ALLIANCE_SEASONS:
        case eGameMode::ALLIANCE_WAR:
            return int(float(GameVariables::Instance().m_allianceData.m_ClanRewardExpiryTimeInMin) * 0.017f) + 1;
        default:
            return 0;
    }
}

void EventManager::CacheData(const EventData& event, const std::string& record) {
    std::int64_t hours = KeptHours(event.mode);
    CachedData[event.LeagueID()] = record;
    if (std::string ofClan = event.ClanRecord(); !ofClan.empty()) {
        ClanCachedData[event.LeagueID()] = ofClan;
        if (QV_SignedIn::isPlayerValid() && GameSwitches::Now().m_KeepsClanEvents)
            QV_SignedIn::Player()->UpdateClanExistingEventsData(event.LeagueID(), ofClan);
    }
    ExpireCachedData[event.LeagueID()] =
        NumberText(event.league->endTimeStamp + std::max<std::int64_t>(hours, 1) * 3600);
}

std::string EventManager::GetLatestEventSaveData(const EventData& event) const {
    const std::string* own = CachedData.Find(event.LeagueID());
    EventRecord here(own ? *own : ""), there(QV_AsyncLeagues::Instance->GetExistingEventsData(event.LeagueID()));
    return there.payload.empty() || (!here.payload.empty() && here.time >= there.time) ? here.payload : there.payload;
}

// Deletes the records of events that can't owe the player anything any more, except the latest 20.
void EventManager::ClearCachedExpiredEventSaveData() {
    if (!bIsInitialized) return;
    std::vector<std::pair<std::int64_t, std::string>> ended;
    for (auto& [id, end] : ExpireCachedData) {
        Ptr<EventData> event = GetEventWRTLeagueID(id);
        bool isOver = !event || event->Status() == QV_LeagueStatus::Completed;
        if (isOver && ParseLong(end) < GameClock::Seconds() && !StillTakesPart(id))
            ended.emplace_back(ParseLong(end), id);
    }
    const std::vector<std::string> expired = EventsToForget(std::move(ended));
    if (expired.empty()) return;
    for (const std::string& id : expired) CachedData.erase(id), ClanCachedData.erase(id), ExpireCachedData.erase(id);
    SaveChanges::Changed(SaveChanges::EXISTING_EVENT_DATA, true);
    if (QV_SignedIn::isPlayerValid()) QV_SignedIn::Player()->RemoveExistingEventsData(expired);
}

// A save from another device may be loaded in the middle of a session. Events that it has no record of are reset.
void EventManager::LoadCacheData(TextMap records) {
    CachedData = std::move(records);
    for (auto& event : List<EventData>(events)) {
        if (GetLatestEventSaveData(*event).empty()) event->bIsPlayed = false, event->LoadSaved({});
        LoadExistingEventData(*event);
    }
}
