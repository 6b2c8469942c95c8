#include "online/service/QV_AsyncLeagues.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/ClanMembership.h"
#include "online/records/LeagueCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"

using Layer = QV_ServerLayer;
using Status = QV_LeagueStatus;

void QV_AsyncLeagues::Refresh(Status last) {
    if (Layer::IsLeagueEnabled && isPlayerValid()) RestartRoutine("lists", AskForLists(last));
}

Routine QV_AsyncLeagues::AskForLists(Status last) {
    const std::tuple<Status, bool> lists[] = {
        {Status::Started, Layer::IsUsingRunningLeagues_QV},
        {Status::UpComing, Layer::IsUsingUpcomingLeagues_QV},
        {Status::Completed, Layer::IsUsingCompletedLeagues_QV && GameSwitches::Now().m_FinishedEventsAskedFor != 0}};
    for (auto [status, isUsed] : lists) {
        if (!isUsed) continue;
        Asking list(GetLeagues{status});
        co_await list;
        OnListEvent(status, bool(*list));
        if (status != Status::Started || last == status) OnRefreshedEvent();
        if (status == last) break;
    }
}

void QV_AsyncLeagues::Created() {
    OnListsOldEvent.Add(this, [this] { Refresh(); });
    OnLeaguesUnsavedEvent.Add(this, &QV_AsyncLeagues::UpdateExistingLeagues);
    OnEventsUnsavedEvent.Add(this, &QV_AsyncLeagues::UpdateExistingEventsData);
    OnClanEventsUnsavedEvent.Add(this, [] { AskService(UpdateClan::EventsData()); });
    // A league record keeps its names in one language only. Without its hash code, the service sends a league even if
    // it hasn't changed.
    Localization::OnChanged.Add(this, [this] {
        if (!isPlayerValid()) return;
        for (auto& league : Player()->leagues->leagueList) league->LeagueHashCode.clear();
        Refresh();
    });
    // If alliances are in groups, a player who has changed to another alliance competes in that one's group.
    ClanMembership::OnPlayerJoinedClanEvent.Add(this, [this](auto&&...) {
        for (auto& league : Player()->leagues->leagueList)
            if (league->bIsClanGroupingBased && league->Status() == Status::Started && IsLeagueInExisting(*league))
                league->groupInfo = nullptr, GetLeagueGroup(*league);
    });
}

void QV_AsyncLeagues::Follow(Ptr<QV_League> league, bool isOwn) {
    if (league->startTimeStamp < 0) return Log::Warn("Online", "league {} never starts", league->id);
    league->UpdateStatus();
    if (isOwn || league->IsValidLeague() || IsLeaguePlayed(*league)) {
        auto listed = Player()->leagues->AddLeague(league, league->Status());
        if (!listed && isOwn) return Log::Warn("Online", "league {} can't be listed", league->id);
        if (listed) league = listed;
    }
    if (isOwn) league->bIsEligible = true;
    std::erase_if(leaguesInfo_, [&](auto& other) { return other->id == league->id; });
    leaguesInfo_.push_back(league);
    OnLeagueInfoEvent(league);
}

void QV_AsyncLeagues::GetLeagueGroup(const QV_League& league) {
    JoinLeague call = JoinLeague::Own(league);
    bool isHis = league.bIsUserGroupingBased || !call.caller.empty();
    if (league.bIsGroupingBased && isHis && !call.id.empty()) AskService(call);
}

Ptr<QV_League> QV_AsyncLeagues::FindLeague(Text leagueId) const {
    if (Ptr<QV_League> league = isPlayerValid() ? Player()->leagues->GetLeague(leagueId) : nullptr) return league;
    for (auto& known : leaguesInfo_)
        if (known->id == leagueId) return known;
    return nullptr;
}

bool QV_AsyncLeagues::SelectLeague(Ptr<QV_League> league) {
    return league && isPlayerValid() && Player()->AddExistingLeague(*league);
}
void QV_AsyncLeagues::SetLeaguesOver(const std::vector<std::string>& leagueIds) {
    if (!leagueIds.empty() && isPlayerValid()) Player()->RemoveExistingLeagues(leagueIds);
}

void QV_AsyncLeagues::UpdateExistingLeagues(bool withEventsData) {
    TextMap maps{{"existingLeagues", PrintJson(Player()->existingLeagues)},
                 {"pastLeagues", PrintJson(Player()->pastLeagues)}};
    if (withEventsData) maps["existingEventsData"] = PrintJson(Player()->existingEventsData);
    AskService(UpdateProfile::Own(maps), {this, [this](auto& saved) {
                                              if (!saved) return;
                                              OnExistingLeaguesEvent();
                                              bool isAlone = Player()->existingLeagues.empty() ||
                                                             Player()->leagues->RunningLeagues().empty();
                                              if (isAlone) Refresh();
                                          }});
}

void QV_AsyncLeagues::UpdateExistingEventsData(const Callback<bool>& saved) {
    AskService(UpdateProfile::Own({{"existingEventsData", PrintJson(Player()->existingEventsData)}}),
               {this, [saved](auto& answer) { saved(bool(answer)); }});
}

static const TextMap::value_type* EntryOf(const TextMap& leagues, const std::string& id) {
    for (auto& entry : leagues)
        if (!id.empty() && entry.second.starts_with(id + "|||")) return &entry;
    return nullptr;
}
bool QV_AsyncLeagues::IsLeagueInExisting(const QV_League& league) const {
    return isPlayerValid() && EntryOf(Player()->existingLeagues, league.id);
}
bool QV_AsyncLeagues::IsLeagueInPast(const QV_League& league) const {
    return isPlayerValid() && EntryOf(Player()->pastLeagues, league.id);
}
std::string QV_AsyncLeagues::GetExistingLeagueTypeID(const QV_League& league) const {
    auto* entry = isPlayerValid() ? EntryOf(Player()->existingLeagues, league.id) : nullptr;
    return entry ? entry->first.substr(0, entry->first.find('_')) : "";
}
std::string QV_AsyncLeagues::GetExistingEventsData(Text leagueId) const {
    const std::string* data = isPlayerValid() ? Player()->existingEventsData.Find(leagueId) : nullptr;
    return data ? *data : "";
}
