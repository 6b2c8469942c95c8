// Which leagues there are, and in which the player takes part.
#include <algorithm>

#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBLeague.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_Competition.h"

using S = QV_AsyncMultiplayer;
using Status = QV_LeagueStatus;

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

bool S::MayAskForLeagues(Tag tag) {
    return QV_ServerLayer::IsLeagueEnabled && isPlayerValid() && currentPlayerUser &&
           !QV_ServerLayer::QV_GameID.empty() && InitialCheck(tag);
}

// The service chooses leagues by the player's scores, and repeats none that has not changed.
Json S::LeagueCriteria() const {
    Json criteria = Json::Object({{"gameId", QV_ServerLayer::QV_GameID},
                                  {"uniqueId", QV_ServerLayer::QV_DeviceID},
                                  {"version", QV_ServerLayer::QV_Version},
                                  {"appId", QV_ServerLayer::AppId},
                                  {"criteria", Json::Parse(player->profileScores->ToJson()).Or(Json::Object())}});
    auto put = [&](const char* name, const TextMap& texts) {
        Json all = Json::Object();
        for (auto& [key, value] : texts) all.Set(key, value);
        if (!texts.empty()) criteria.Set(name, std::move(all));
    };
    put("existingLeagues", player->existingLeagues);
    put("leagueHashCode", player->leagues->GetLeagueHashCode());
    return criteria;
}

void S::AskForLeagues(Text address, Status status, Json criteria, Tag tag) {
    HttpRequest request = HttpRequest::PostJson(address, criteria.Print());
    request.deadline = QV_ServerLayer::connect_timeout * QV_ServerLayer::retry_count;
    Http::Send(
        std::move(request),
        Reading(
            this, [=, this, tag = std::string(tag)](const Json& reply) { OnLeagues(status, reply, tag); },
            [=, this, tag = std::string(tag)](const OBException& error) { OnLeaguesFailed(status, error, tag); }));
}
void S::GetRunningLeagues_QV(Tag tag) {
    std::string named = tag.empty() ? "qv_running_league" : tag;
    if (QV_ServerLayer::IsUsingRunningLeagues_QV && MayAskForLeagues(named))
        AskForLeagues(QV_ServerLayer::RunningLeaguesUrl_QV, Status::Started, LeagueCriteria(), named);
}
void S::GetUpcomingLeagues_QV(int count, Tag tag) {
    std::string named = tag.empty() ? "qv_upcoming_league" : tag;
    if (count == 0 || !QV_ServerLayer::IsUsingUpcomingLeagues_QV || !MayAskForLeagues(named)) return;
    Json criteria = LeagueCriteria();
    criteria.Set("count", count);
    AskForLeagues(QV_ServerLayer::UpcomingLeaguesUrl_QV, Status::UpComing, criteria, named);
}
void S::GetCompletedLeagues_QV(int count, std::int64_t endedSinceSeconds, Tag tag) {
    std::string named = tag.empty() ? "qv_completed_league" : tag;
    if (count == 0 || !QV_ServerLayer::IsUsingCompletedLeagues_QV || !MayAskForLeagues(named)) return;
    Json criteria = LeagueCriteria();
    criteria.Set("count", count);
    criteria.Set("expiredDurationSec", endedSinceSeconds);
    AskForLeagues(QV_ServerLayer::CompletedLeaguesUrl_QV, Status::Completed, criteria, named);
}

Ptr<QV_League> S::AddServiceLeague(const Json& entry, Status status) {
    OBLeague read = OBLeague::Read(entry);
    int index = player->leagues->AddLeague(read, status == Status::None ? QV_League::GetStatus(read) : status);
    if (index < 0) return nullptr;
    Ptr<QV_League> league = player->leagues->leagueList[std::size_t(index)];
    league->bIsEligible = true;
    league->type_id = entry["type_id"].Text();
    league->Category = engine::ParseEnum<QV_LeagueCategory>(entry["category"].Text(), league->Category);
    if (std::string code = entry["leagueHashCode"].Text(); !code.empty()) league->LeagueHashCode = code;
    return league;
}

void S::OnLeagues(Status status, const Json& reply, Tag tag) {
    if (!isPlayerValid()) return OnSuccess(tag);
    List<QV_League> found;
    if (Need(reply, "count").Int() > 0) {
        for (const Json& entry : NeedList(reply, "leagues").Items())
            if (Ptr<QV_League> league = AddServiceLeague(entry, status)) found.push_back(league);
    } else {
        found = status == Status::Started    ? player->leagues->RunningLeagues()
                : status == Status::UpComing ? player->leagues->UpcomingLeagues()
                                             : player->leagues->CompletedgLeagues();
    }
    OnSuccess(tag);
    AnnounceLeagues(status, found, tag);
}
void S::AnnounceLeagues(Status status, const List<QV_League>& found, Tag tag) {
    if (status == Status::UpComing) return OnGetFutureLeaguesSuccessEvent(player->leagues, found, tag);
    if (status == Status::Started) {
        OnGetRunningLeaguesSuccessEvent(player->leagues, found, tag);
        return ScheduleCheckForLeagueRewards();
    }
    OnGetCompletedLeaguesSuccessEvent(player->leagues, found, tag);
    CheckUnknownPastLeagues();
}
void S::OnLeaguesFailed(Status status, const OBException& error, Tag tag) {
    OnFaliure(error, tag);
    (status == Status::Started    ? OnGetRunningLeaguesFailureEvent
     : status == Status::UpComing ? OnGetFutureLeaguesFailureEvent
                                  : OnGetCompletedLeaguesFailureEvent)(error.err_code, error.err_str, tag);
    if (status == Status::Started) ScheduleCheckForLeagueRewards();
}

// ---- One league ----

void S::GetLeagueInfo(Text leagueId, Tag tag) {
    if (leagueId.empty()) return;
    if (IsLeagueInHouse(leagueId) || !IsNumeric(leagueId)) return GetLeagueInfo_QV(leagueId, tag);
    if (InitialCheck(tag)) OBLeague::FetchDetails(leagueId, tag.empty() ? leagueId : tag);
}

void S::GetLeagueInfo_QV(Text leagueId, Tag tag) {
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
        OnRewardFailure(error.err_code, named);
    };
    auto found = [=, this](const Json& reply) {
        Ptr<QV_League> league = isPlayerValid() ? AddServiceLeague(NeedObject(reply, "league"), Status::None) : nullptr;
        if (!league) return failed({OBException::ServerError, "the league is not for this player", "E_SERVER_ERROR"});
        OnSuccess(named);
        OnGetLeagueInfoSuccessEvent(league, named);
        CheckLeagueInfoRewards(league, named);
    };
    Http::Send(std::move(request), Reading(this, found, failed));
}

void S::OnLeagueInfo(const OBLeague& read, Tag tag) {
    OnSuccess(tag);
    Ptr<QV_League> league = QV_League::Create(read);
    if (!isPlayerValid() || !league) return;
    league->UpdateStatus(read);
    if (league->IsValidLeague() || IsLeaguePlayed(*league))
        if (int index = player->leagues->AddLeague(read, league->Status()); index >= 0)
            league = player->leagues->leagueList[std::size_t(index)];
    auto& known = competition_->leaguesInfo;
    std::erase_if(known, [&](auto& other) { return other->id == league->id; });
    known.push_back(league);
    OnGetLeagueInfoSuccessEvent(league, tag);
    CheckLeagueInfoRewards(league, tag);
}

// ---- The backend's own ----

void S::GetRunningLeagues(Tag tag) {
    if (MayAskForLeagues(tag)) OBLeague::FetchRunning(currentPlayerUser, tag);
}
void S::GetFutureLeagues(int start, int limit, Tag tag) {
    if (MayAskForLeagues(tag)) OBLeague::FetchFuture(currentPlayerUser, start, limit, tag);
}

void S::GetLeagueGroup(Ptr<QV_League> league, Tag tag) {
    if (!isPlayerValid() || !league || league->id.empty() || !league->bIsGroupingBased) return;
    bool asClan = league->bIsClanGroupingBased && QV_ServerLayer::IsClanEnabled;
    if ((asClan && !player->HasJoinedClan()) || (!asClan && !league->bIsUserGroupingBased) || !InitialCheck(tag))
        return;
    OBLeague::Join(league->id, GetUser(QV_Login_Type::UserName, player->userName), asClan ? player->clan->id : "", tag);
}

void S::WireLeagues() {
    using Events::Leagues;
    auto lists = [this](Status status) {
        return [this, status](const std::vector<OBLeague>& leagues, Tag tag) {
            OnSuccess(tag);
            if (!isPlayerValid()) return;
            List<QV_League> found;
            for (const OBLeague& league : leagues)
                if (int index = player->leagues->AddLeague(league, status); index >= 0)
                    found.push_back(player->leagues->leagueList[std::size_t(index)]);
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
    Leagues::OnLeagueDetailsRetrieved.Add(this,
                                          [this](const OBLeague& league, Tag tag) { OnLeagueInfo(league, tag); });
    Leagues::OnLeagueJoined.Add(this, [this](const OBLeagueSegmentInfo& segment, Tag tag) {
        OnSuccess(tag);
        if (!isPlayerValid()) return;
        Ptr<QV_League> league = player->leagues->GetLeague(segment.event_id);
        for (auto& known : competition_->leaguesInfo)
            if (!league && known->id == segment.event_id) league = known;
        if (!league) return;  // nobody asks for a league that is nowhere
        league->groupInfo = Make<QV_LeagueGroup>();
        league->groupInfo->CopyFrom(segment);
        if (RewardTag::Is(tag) && league->Status() == Status::Completed) CheckRewards({league});
        OnGetLeagueGroupSuccessEvent(league->groupInfo, league, tag);
    });
    Forward(Leagues::OnLeagueDetailsRetrievalFailed, OnGetLeagueInfoFailureEvent);
    Forward(Leagues::OnLeagueJoinFailed, OnGetLeagueGroupFailureEvent);
    for (auto* failure : {&Leagues::OnLeagueDetailsRetrievalFailed, &Leagues::OnLeagueJoinFailed})
        failure->Add(this,
                     [this](const OBException& error, Tag tag) { OnRewardFailure(error.err_code, tag); });
}

// ---- Taking part ----

Ptr<QV_League> S::CurrentLeague() const { return competition_->currentLeague; }
void S::SelectLeagues(const List<QV_League>& leagues, Ptr<QV_League> current) {
    if (leagues.empty()) return;
    if (current) competition_->currentLeague = current;
    if (isPlayerValid()) player->AddExistingLeagues(leagues, false);
}
bool S::SelectLeague(Ptr<QV_League> league) {
    if (!league || !isPlayerValid()) return false;
    competition_->currentLeague = league;
    return player->AddExistingLeague(league, false);
}
void S::SetLeaguesOver(const std::vector<std::string>& leagueIds) {
    if (!leagueIds.empty() && isPlayerValid()) player->RemoveExistingLeagues(leagueIds);
}

// Entries begin with the league's id and three strokes; their keys with its type and a low line.
static const TextMap::value_type* EntryOf(const TextMap& leagues, const std::string& id) {
    for (auto& entry : leagues)
        if (!id.empty() && entry.second.starts_with(id + "|||")) return &entry;
    return nullptr;
}
bool S::IsLeagueInExisting(const QV_League& league) const {
    return isPlayerValid() && EntryOf(player->existingLeagues, league.id);
}
bool S::IsLeagueInPast(const QV_League& league) const {
    return isPlayerValid() && EntryOf(player->pastLeagues, league.id);
}
std::string S::GetExistingLeagueTypeID(const QV_League& league) const {
    auto* entry = isPlayerValid() ? EntryOf(player->existingLeagues, league.id) : nullptr;
    return entry ? entry->first.substr(0, entry->first.find('_')) : "";
}
std::string S::GetExistingEventsData(Text leagueId) const {
    const std::string* data = isPlayerValid() ? player->existingEventsData.Find(leagueId) : nullptr;
    return data ? *data : "";
}
std::string S::GetExistingClanEventsData(Text leagueId) const {
    bool member = isPlayerValid() && player->HasJoinedClan();
    const std::string* data = member ? player->clan->existingEventsData.Find(leagueId) : nullptr;
    return data ? *data : "";
}
