#include "online/backend/OBLeague.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"
#include "online/backend/WireText.h"

using Events::Leagues;

OBLeague OBLeague::Read(const Json& league) {
    OBLeague read;
    read.league_id = Need(league, "league_id").Text();
    read.name = league["name"].Text(), read.description = league["description"].Text();
    read.start_time = DateTime::Parse(league["start_time"].Text()).value_or(DateTime());
    read.end_time = DateTime::Parse(league["end_time"].Text()).value_or(DateTime());
    read.start_time_timestamp = Need(league, "start_time_timestamp").Long();
    read.end_time_timestamp = league["end_time_timestamp"].Long();
    read.remaining_time = league["time_remaining"]["total_seconds"].Long(-1);
    for (const Json& block : league["config"].Items())
        if (block["config_data"].IsList())
            read.configs.push_back({block["config_type"].Text(), std::make_shared<const Json>(block["config_data"])});
    return read;
}

OBLeagueSegmentInfo OBLeagueSegmentInfo::Read(const Json& segment) {
    OBLeagueSegmentInfo read;
    read.segment_id = GuidDigits(Need(segment, "segment_id").Text());
    read.event_id = Need(segment, "evt_id").Text(), read.segment_hint = segment["segment_hint"].Text();
    read.is_full = segment["is_full"].Bool();
    read.created_at = DateTime::Parse(segment["created_at"].Text()).value_or(DateTime());
    read.of_clans = segment["member_type"].Text() == "groups:clan";
    for (const Json& member : segment["members"].Items()) {
        if (read.of_clans) read.clans.push_back(std::make_shared<const Json>(member));
        else read.users.push_back(OBUser::Read(member));
    }
    return read;
}

// ---- Calls ----

static void FetchList(const BaseRequest& request, Event<const std::vector<OBLeague>&, const std::string&>& found,
                      const BaseRequest::Failed& failed, const std::string& tag) {
    request.Execute(
        [&found, tag](const Json& reply) {
            std::vector<OBLeague> leagues;
            if (Need(reply, "count").Int() > 0)
                for (const Json& league : NeedList(reply, "leagues").Items()) leagues.push_back(OBLeague::Read(league));
            found(leagues, tag);
        },
        failed);
}
void OBLeague::FetchRunning(Ptr<OBUser> user, const std::string& tag) {
    FetchList(BaseRequest(REQ_TYPE::HTTP_GET, "leagues/{}/{}/running", {user->mode, user->id}, tag),
              Leagues::OnRunningLeaguesRetrieved, Leagues::OnRunningLeaguesRequestFailed, tag);
}
void OBLeague::FetchFuture(Ptr<OBUser> user, int start, int limit, const std::string& tag) {
    FetchList(BaseRequest(REQ_TYPE::HTTP_GET, "leagues/{}/{}/future", {user->mode, user->id}, tag)
                  .AddField("start", NumberText(start))
                  .AddField("limit", NumberText(limit)),
              Leagues::OnFutureLeaguesRetrieved, Leagues::OnFutureLeaguesRequestFailed, tag);
}
void OBLeague::FetchDetails(const std::string& leagueId, const std::string& tag) {
    BaseRequest(REQ_TYPE::HTTP_GET, "leagues/{}", {leagueId}, tag)
        .Execute([=](const Json& reply) { Leagues::OnLeagueDetailsRetrieved(Read(NeedObject(reply, "league")), tag); },
                 Leagues::OnLeagueDetailsRetrievalFailed);
}

void OBLeague::Join(const std::string& leagueId, Ptr<OBUser> user, const std::string& clanId, const std::string& tag) {
    BaseRequest request(REQ_TYPE::HTTP_POST, "leagues/{}/join", {leagueId}, tag);
    if (clanId.empty()) request.AddField("mode", user->mode).AddField("id", user->id);
    else
        request.AddField("mode", "groups:clan")
            .AddField("id", clanId)
            .AddField("caller", Json::Object({{"mode", user->mode}, {"id", user->id}}).Print());
    request.Execute(
        [=](const Json& reply) {
            if (!reply["segment"])
                return Leagues::OnLeagueJoinFailed({NoSegment, "No Segement Found", "E_SERVER_ERROR"}, tag);
            Leagues::OnLeagueJoined(OBLeagueSegmentInfo::Read(reply["segment"]), tag);
        },
        Leagues::OnLeagueJoinFailed);
}
