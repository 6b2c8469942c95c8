#include "online/service/QV_AsyncLeagues.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "online/backend/OBException.h"
#include "online/backend/OBLeague.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncRewards.h"
#include "plugins/internet/Online.h"

using S = QV_AsyncMultiplayer;
using Status = QV_LeagueStatus;

// What an update of the profile was for.

// ---- The web service ----

// Hands over the answer, or what is wrong with it; a `read` that throws makes it unreadable.
template <class Read, class Fail>
static Callback<const HttpReply&> Reading(engine::Tracked* owner, Read read, Fail fail) {
    return {owner, [=](const HttpReply& http) {
                OBException error{OBException::ServerError, "Invalid JSON in output", "E_SERVER_ERROR"};
                error.error_output = http.Ok() ? http.body : http.error;
                try {
                    Result<Json> reply = Json::Parse(http.body);
                    std::string status = http.Ok() && reply ? (*reply)["status"].Text() : "";
                    if (status == "ok") return read(*reply);
                    if (status == "error") {
                        const Json& why = (*reply)["error"];
                        error = {why["code"].Int(), why["code_str"].Text(), why["message"].Text()};
                    }
                } catch (const std::runtime_error& lack) {
                    error.err_str = lack.what();
                }
                fail(error);
            }};
}

bool QV_AsyncLeagues::MayAskForLeagues(Tag tag) {
    return QV_ServerLayer::IsLeagueEnabled && isPlayerValid() && !QV_ServerLayer::QV_GameID.empty() &&
           InitialCheck(tag);
}

// The service chooses leagues by the player's scores, and repeats none that has not changed.
static Json LeagueCriteria(const QV_Player& player) {
    Json criteria = Json::Object({{"gameId", QV_ServerLayer::QV_GameID},
                                  {"uniqueId", QV_ServerLayer::QV_DeviceID},
                                  {"version", QV_ServerLayer::QV_Version},
                                  {"appId", QV_ServerLayer::AppId},
                                  {"criteria", Json::Parse(player.profileScores->ToJson()).Or(Json::Object())}});
    auto put = [&](const char* name, const TextMap& texts) {
        Json all = Json::Object();
        for (auto& [key, value] : texts) all.Set(key, value);
        if (!texts.empty()) criteria.Set(name, std::move(all));
    };
    put("existingLeagues", player.existingLeagues);
    put("leagueHashCode", player.leagues->GetLeagueHashCode());
    return criteria;
}

void QV_AsyncLeagues::AskForLeagues(Text address, Status status, Json criteria, Tag tag) {
    HttpRequest request = HttpRequest::PostJson(address, criteria.Print());
    request.deadline = QV_ServerLayer::connect_timeout * QV_ServerLayer::retry_count;
    Http::Send(
        std::move(request),
        Reading(
            this, [=, this, tag = std::string(tag)](const Json& reply) { OnLeagues(status, reply, tag); },
            [=, this, tag = std::string(tag)](const OBException& error) { OnLeaguesFailed(status, error, tag); }));
}
void QV_AsyncLeagues::GetRunningLeagues_QV(Tag tag) {
    std::string named = tag.empty() ? "qv_running_league" : tag;
    if (QV_ServerLayer::IsUsingRunningLeagues_QV && MayAskForLeagues(named))
        AskForLeagues(QV_ServerLayer::RunningLeaguesUrl_QV, Status::Started, LeagueCriteria(*Player()), named);
}
void QV_AsyncLeagues::GetUpcomingLeagues_QV(int count, Tag tag) {
    std::string named = tag.empty() ? "qv_upcoming_league" : tag;
    if (count == 0 || !QV_ServerLayer::IsUsingUpcomingLeagues_QV || !MayAskForLeagues(named)) return;
    Json criteria = LeagueCriteria(*Player());
    criteria.Set("count", count);
    AskForLeagues(QV_ServerLayer::UpcomingLeaguesUrl_QV, Status::UpComing, criteria, named);
}
void QV_AsyncLeagues::GetCompletedLeagues_QV(int count, std::int64_t endedSinceSeconds, Tag tag) {
    std::string named = tag.empty() ? "qv_completed_league" : tag;
    if (count == 0 || !QV_ServerLayer::IsUsingCompletedLeagues_QV || !MayAskForLeagues(named)) return;
    Json criteria = LeagueCriteria(*Player());
    criteria.Set("count", count);
    criteria.Set("expiredDurationSec", endedSinceSeconds);
    AskForLeagues(QV_ServerLayer::CompletedLeaguesUrl_QV, Status::Completed, criteria, named);
}

static Ptr<QV_League> AddServiceLeague(QV_Leagues& leagues, const Json& entry, Status status) {
    Ptr<QV_League> league = leagues.AddLeague(OBLeague::Read(entry), status);
    if (!league) return nullptr;
    league->bIsEligible = true;
    league->type_id = entry["type_id"].Text();
    league->Category = engine::ParseEnum<QV_LeagueCategory>(entry["category"].Text(), league->Category);
    if (std::string code = entry["leagueHashCode"].Text(); !code.empty()) league->LeagueHashCode = code;
    return league;
}

void QV_AsyncLeagues::OnLeagues(Status status, const Json& reply, Tag tag) {
    if (!isPlayerValid()) return OnSuccess(tag);
    List<QV_League> found;
    if (Need(reply, "count").Int() > 0) {
        for (const Json& entry : NeedList(reply, "leagues").Items())
            if (Ptr<QV_League> league = AddServiceLeague(*Player()->leagues, entry, status)) found.push_back(league);
    } else {
        found = status == Status::Started    ? Player()->leagues->RunningLeagues()
                : status == Status::UpComing ? Player()->leagues->UpcomingLeagues()
                                             : Player()->leagues->CompletedgLeagues();
    }
    OnSuccess(tag);
    AnnounceLeagues(status, found, tag);
}
void QV_AsyncLeagues::AnnounceLeagues(Status status, const List<QV_League>& found, Tag tag) {
    if (status == Status::UpComing) return OnGetFutureLeaguesSuccessEvent(Player()->leagues, found, tag);
    if (status == Status::Started) {
        OnGetRunningLeaguesSuccessEvent(Player()->leagues, found, tag);
        return QV_AsyncRewards::Instance->ScheduleCheckForLeagueRewards();
    }
    OnGetCompletedLeaguesSuccessEvent(Player()->leagues, found, tag);
    QV_AsyncRewards::Instance->CheckUnknownPastLeagues();
}
void QV_AsyncLeagues::OnLeaguesFailed(Status status, const OBException& error, Tag tag) {
    OnFaliure(error, tag);
    (status == Status::Started    ? OnGetRunningLeaguesFailureEvent
     : status == Status::UpComing ? OnGetFutureLeaguesFailureEvent
                                  : OnGetCompletedLeaguesFailureEvent)(error.err_code, error.err_str, tag);
    if (status == Status::Started) QV_AsyncRewards::Instance->ScheduleCheckForLeagueRewards();
}

// ---- One league ----

void QV_AsyncLeagues::GetLeagueInfo(Text leagueId, Tag tag) {
    if (leagueId.empty()) return;
    if (IsLeagueInHouse(leagueId) || !S::IsNumeric(leagueId)) return GetLeagueInfo_QV(leagueId, tag);
    if (InitialCheck(tag)) OBLeague::FetchDetails(leagueId, tag.empty() ? leagueId : tag);
}

void QV_AsyncLeagues::GetLeagueInfo_QV(Text leagueId, Tag tag) {
    std::string named = tag.empty() ? leagueId : tag;
    if (!isPlayerValid() || !InitialCheck(named)) return;
    HttpRequest request =
        HttpRequest::Get(QV_ServerLayer::LeagueInfoUrl_QV + (IsLeagueInHouse(leagueId) ? "/inhouse/" : "/ob/") +
                         Http::EscapePart(leagueId) + "?" +
                         Http::EncodeForm({{"gameId", QV_ServerLayer::QV_GameID}, {"appId", QV_ServerLayer::AppId}}));
    request.deadline = QV_ServerLayer::connect_timeout * QV_ServerLayer::retry_count;
    auto failed = [=, this](const OBException& error) {
        OnFaliure(error, named);
        OnGetLeagueInfoFailureEvent(error.err_code, error.err_str, named);
        QV_AsyncRewards::Instance->OnFailure(error.err_code, named);
    };
    auto found = [=, this](const Json& reply) {
        Ptr<QV_League> league;
        if (isPlayerValid()) league = AddServiceLeague(*Player()->leagues, NeedObject(reply, "league"), Status::None);
        if (!league) return failed({OBException::ServerError, "the league is not for this player", "E_SERVER_ERROR"});
        OnSuccess(named);
        OnGetLeagueInfoSuccessEvent(league, named);
        QV_AsyncRewards::Instance->OnLeague(league, named);
    };
    Http::Send(std::move(request), Reading(this, found, failed));
}

void QV_AsyncLeagues::OnLeagueInfo(const OBLeague& read, Tag tag) {
    OnSuccess(tag);
    Ptr<QV_League> league = QV_League::Create(read);
    if (!isPlayerValid() || !league) return;
    league->UpdateStatus(read);
    if (league->IsValidLeague() || IsLeaguePlayed(*league))
        if (auto listed = Player()->leagues->AddLeague(read, league->Status())) league = listed;
    std::erase_if(leaguesInfo_, [&](auto& other) { return other->id == league->id; });
    leaguesInfo_.push_back(league);
    OnGetLeagueInfoSuccessEvent(league, tag);
    QV_AsyncRewards::Instance->OnLeague(league, tag);
}

void QV_AsyncLeagues::OnLeagueJoined(const OBLeagueSegmentInfo& segment, Tag tag) {
    OnSuccess(tag);
    Ptr<QV_League> league = isPlayerValid() ? FindLeague(segment.event_id) : nullptr;
    if (!league) return;  // nobody asks for a league that is nowhere
    league->groupInfo = Make<QV_LeagueGroup>();
    league->groupInfo->CopyFrom(segment);
    QV_AsyncRewards::Instance->OnLeague(league, tag);
    OnGetLeagueGroupSuccessEvent(league->groupInfo, league, tag);
}

Ptr<QV_League> QV_AsyncLeagues::FindLeague(Text leagueId) const {
    if (Ptr<QV_League> league = isPlayerValid() ? Player()->leagues->GetLeague(leagueId) : nullptr) return league;
    for (auto& known : leaguesInfo_)
        if (known->id == leagueId) return known;
    return nullptr;
}

// ---- The backend's own ----

void QV_AsyncLeagues::GetLeagueGroup(Ptr<QV_League> league, Tag tag) {
    if (!isPlayerValid() || !league || league->id.empty() || !league->bIsGroupingBased) return;
    bool asClan = league->bIsClanGroupingBased && QV_ServerLayer::IsClanEnabled;
    if ((asClan && !Player()->HasJoinedClan()) || (!asClan && !league->bIsUserGroupingBased) || !InitialCheck(tag))
        return;
    OBLeague::Join(league->id, UserNamed(Player()->userName), asClan ? Player()->clan->id : "", tag);
}

void QV_AsyncLeagues::Created() {
    using Events::Leagues;
    auto lists = [this](Status status) {
        return [this, status](const std::vector<OBLeague>& leagues, Tag tag) {
            OnSuccess(tag);
            if (!isPlayerValid()) return;
            List<QV_League> found;
            for (const OBLeague& league : leagues)
                if (auto listed = Player()->leagues->AddLeague(league, status)) found.push_back(listed);
            AnnounceLeagues(status, found, tag);
        };
    };
    auto failed = [this](Status status) {
        return [this, status](const OBException& error, Tag tag) { OnLeaguesFailed(status, error, tag); };
    };
    Leagues::OnRunningLeaguesRetrieved.Add(this, lists(Status::Started));
    Leagues::OnFutureLeaguesRetrieved.Add(this, lists(Status::UpComing));
    Leagues::OnRunningLeaguesRequestFailed.Add(this, failed(Status::Started));
    Leagues::OnFutureLeaguesRequestFailed.Add(this, failed(Status::UpComing));
    Leagues::OnLeagueDetailsRetrieved.Add(this, [this](const OBLeague& league, Tag tag) { OnLeagueInfo(league, tag); });
    Leagues::OnLeagueJoined.Add(this,
                                [this](const OBLeagueSegmentInfo& segment, Tag tag) { OnLeagueJoined(segment, tag); });
    Forward(Leagues::OnLeagueDetailsRetrievalFailed, OnGetLeagueInfoFailureEvent);
    Forward(Leagues::OnLeagueJoinFailed, OnGetLeagueGroupFailureEvent);
    for (auto* failure : {&Leagues::OnLeagueDetailsRetrievalFailed, &Leagues::OnLeagueJoinFailed})
        failure->Add(this, [this](const OBException& error, Tag tag) {
            QV_AsyncRewards::Instance->OnFailure(error.err_code, tag);
        });
}

// ---- Taking part ----

bool QV_AsyncLeagues::SelectLeague(Ptr<QV_League> league) {
    return league && isPlayerValid() && Player()->AddExistingLeague(league, false);
}
void QV_AsyncLeagues::SetLeaguesOver(const std::vector<std::string>& leagueIds) {
    if (!leagueIds.empty() && isPlayerValid()) Player()->RemoveExistingLeagues(leagueIds);
}

void QV_AsyncLeagues::UpdateExistingLeagues(bool withEventsData, Tag changes) {
    if (!isPlayerValid()) return;
    for (auto& league : Player()->leagues->leagueList)
        if (changes.find(QV_Player::GetLeagueKey(*league) + "+") != std::string::npos && !league->IsInExisting)
            league->ProcessingTimestamp = GameClock::Seconds();
    TextMap maps{{"existingLeagues", PrintJson(Player()->existingLeagues)},
                 {"pastLeagues", PrintJson(Player()->pastLeagues)}};
    if (withEventsData) maps["existingEventsData"] = PrintJson(Player()->existingEventsData);
    AskService(UpdateProfile::Own(maps), {this, [this, changes](auto& saved) {
                                              if (saved) return OnLeaguesSaved(changes);
                                              const OBException& why = saved.Error();
                                              OnUpdateExistingLeaguesFailureEvent(why.err_code, why.err_str, changes);
                                          }});
}
void QV_AsyncLeagues::OnLeaguesSaved(std::string changes) {
    OnUpdateExistingLeaguesSuccessEvent(Player()->existingLeagues, changes);
    for (auto& league : Player()->leagues->leagueList) {
        std::string key = QV_Player::GetLeagueKey(*league);
        bool added = changes.find(key + "+") != std::string::npos;
        if (!added && changes.find(key + "-") == std::string::npos) continue;
        league->ProcessingTimestamp = 0;
        league->IsInExisting = added;
    }
    QV_AsyncRewards::Instance->RemoveRewardedLeagues();
    if (Player()->existingLeagues.empty() || Player()->leagues->RunningLeagues().empty()) GetRunningLeagues_QV("");
}
// An entry that was sent and never confirmed goes out once more, a minute later.
void QV_AsyncLeagues::Update() {
    if (!isPlayerValid() || GameClock::Seconds() - sentAgain_ <= 60) return;
    sentAgain_ = GameClock::Seconds();
    List<QV_League> waiting;
    for (auto& league : Player()->leagues->leagueList)
        if (league->IsProcessing() && league->ProcessingTimestamp < sentAgain_ - 60) waiting.push_back(league);
    if (!waiting.empty() && Online()) Player()->AddExistingLeagues(waiting, true);
}

void QV_AsyncLeagues::UpdateExistingEventsData(Tag tag) {
    if (!isPlayerValid()) return;
    AskService(UpdateProfile::Own({{"existingEventsData", PrintJson(Player()->existingEventsData)}}),
               {this, [tag](auto& saved) {
                    if (saved) return OnUpdateExistingEventsDataSuccessEvent(Player()->existingEventsData, tag);
                    OnUpdateExistingEventsDataFailureEvent(saved.Error().err_code, saved.Error().err_str, tag);
                }});
}

// Entries begin with the league's id and three strokes; their keys with its type and a low line.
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
