#include "online/backend/OBSession.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

using Events::Sessions;

void OBSession::FindRandomOpponents(Ptr<OBUser> user, int limit, const Texts& query, const std::string& tag) {
    BaseRequest request(REQ_TYPE::HTTP_GET, "lobby/{}/{}/random", {user->mode, user->id}, tag);
    request.AddField("compare", "level").AddField("delta", "3").AddField("epsilon", "5");
    request.AddField("limit", NumberText(limit)).AddField("exclude_friends", "0");
    for (auto& [name, value] : query) request.AddField(name, value);
    request.retry_count = 1, request.connect_timeout = 60;  // the search takes its time
    request.Execute(
        [=](const Json& reply) {
            std::vector<Ptr<OBUser>> users;
            for (const Json& entry : NeedList(NeedObject(reply, "random"), "data").Items())
                users.push_back(OBUser::ReadFlat(entry));
            Sessions::OnRandomOppnsFound(users, tag);
        },
        Sessions::OnRandomOppnSearchFailed);
}

void OBSession::SendCompleted(const Texts& attached, const std::string& tag) const {
    const RoundScore &mine = round_scores.at(0), &theirs = round_scores.at(1);
    BaseRequest request(REQ_TYPE::HTTP_POST, "session/{}/{}/new_completed", {user->mode, user->id}, tag);
    request.AddField("oppn:mode", theirs.user->mode).AddField("oppn:id", theirs.user->id);
    request.AddField("my_score", NumberText(mine.score)).AddField("result", ToLower(engine::NameOf(mine.result)));
    request.AddField("oppn_score", theirs.score == 0 ? "null" : NumberText(theirs.score));
    request.AddField("send_notification", "1");
    if (temporary) request.AddField("temp_sess", "1");
    if (!league_id.empty()) request.AddField("league_id", league_id);
    for (auto& [name, value] : attached) request.AddField("custom:" + name, value);
    request.Execute(
        [=, sent = *this](const Json& reply) {
            OBSession session = sent;
            session.sess_id = Need(reply, "sess_id").Text();
            session.user->profile_scores.Set(NeedObject(reply, "your_profile_scores"));
            session.temporary = reply["sess_attribs"].Has("temp_sess");
            session.start_time_timestamp = reply["start_time_timestamp"].Long();
            session.end_time_timestamp = reply["end_time_timestamp"].Long();
            session.round_scores[0].extra_data = std::make_shared<const Json>(reply["custom"]);
            Sessions::OnNewCompletedSessionSent(session, tag);
        },
        Sessions::OnNewCompletedSessionFailed);
}
