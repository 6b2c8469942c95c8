#include "online/backend/OBLeaderboard.h"

#include "engine/base/Text.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

using Events::Leaderboards;

namespace {

// An answer holds one board, under a name that is also the name of the score in every row.
struct Answer {
    std::string id, key;
    Json board;

    Answer(const Json& reply, std::string boardId) : id(std::move(boardId)) {
        const Json& boards = NeedObject(reply, "leaderboards");
        if (boards.Size() != 1) throw std::runtime_error("one board was expected");
        for (auto& [name, value] : boards.Members()) key = name, board = value;
    }
    OBLeaderboard Rows(const char* list) const {
        OBLeaderboard read{id, {}, board["total_entries"].Long(-1), board["total_score"].Double(-1)};
        for (const Json& row : board[list].Items()) {  // a list without rows may be left out
            const Json& change = row.Has("global_delta") ? row["global_delta"] : row["delta"];
            read.entries.push_back({UserOf(row), row[key].Double(), Need(row, "rank").Long(), 0,
                                    change ? std::optional(change.Long()) : std::nullopt});
        }
        return read;
    }

private:
    // Friends are told apart: what is known of each stands in the row itself.
    Ptr<OBUser> UserOf(const Json& row) const {
        if (row.Has("user")) return OBUser::Read(row["user"]);
        Json friendly = row;
        friendly.Remove("rank"), friendly.Remove(key);
        return OBUser::ReadFlat(friendly);
    }
};

// Without a change of place the user did not take part.
LBEntry Own(const Json& you, const std::string& key, Ptr<OBUser> user) {
    const Json& change = you["global_delta"];
    return {user, you[key].Double(), you["rank_global"].Long(), you["rank_friends"].Long(),
            change ? std::optional(change.Long()) : std::nullopt};
}

std::string Sent(const std::string& id) { return id.empty() ? "null" : id; }
BaseRequest With(BaseRequest request, const OBLeaderboard::Params& params) {
    for (auto& [name, value] : params) request.AddField(name, value);
    return request;
}
BaseRequest Page(BaseRequest request, const std::string& id, int limit, const OBLeaderboard::Params& params) {
    request.AddField("start", "0").AddField("limit", NumberText(limit)).AddField("lb_id", Sent(id));
    return With(std::move(request), params);
}

}  // namespace

void OBLeaderboard::Fetch(const std::string& id, int limit, const Params& params, const std::string& tag) {
    Page(BaseRequest(GET, "leaderboards", {}, tag), id, limit, params)
        .Execute([=](const Json& reply) { Leaderboards::OnGlobalLBRetrieved(Answer(reply, id).Rows("all"), tag); },
                 Leaderboards::OnGlobalLBFailed);
}

void OBLeaderboard::FetchWithOwn(Ptr<OBUser> user, const std::string& id, int limit, const Params& params,
                                 const std::string& tag) {
    Page(BaseRequest(GET, "leaderboards/user/{}/{}", {user->mode, user->id}, tag), id, limit, params)
        .Execute(
            [=](const Json& reply) {
                Answer answer(reply, id);
                Leaderboards::OnUserLBRetrieved(Own(answer.board["you"], answer.key, user), answer.Rows("global"),
                                                answer.Rows("friends"), tag);
            },
            Leaderboards::OnUserLBFailed);
}

void OBLeaderboard::FetchOwn(Ptr<OBUser> user, const std::string& id, const Params& params, const std::string& tag) {
    With(BaseRequest(GET, "leaderboards/user/{}/{}/{}/entry", {user->mode, user->id, Sent(id)}, tag), params)
        .Execute(
            [=](const Json& reply) {
                OBLeaderboard board{id, {}, reply["total_entries"].Long(-1), reply["total_score"].Double(-1)};
                Leaderboards::OnUserLBEntryRetrieved(Own(NeedObject(reply, "you"), "score", user), board, tag);
            },
            Leaderboards::OnUserLBEntryFailed);
}

void OBLeaderboard::FetchNearby(Ptr<OBUser> user, const std::string& id, const Window& window, const Params& params,
                                const std::string& tag) {
    BaseRequest request(GET, "leaderboards/user/{}/{}/{}/nearby", {user->mode, user->id, Sent(id)}, tag);
    for (auto& [name, value] : {std::pair("limit", window.limit), std::pair("top", window.top),
                                std::pair("higher", window.higher), std::pair("lower", window.lower)})
        if (value >= 0) request.AddField(name, NumberText(value));
    With(std::move(request), params)
        .Execute(
            [=](const Json& reply) {
                Answer answer(reply, id);
                Leaderboards::OnUserLBNearbyEntriesRetrieved(Own(answer.board["you"], answer.key, user),
                                                             answer.Rows("global"), answer.Rows("top"), tag);
            },
            Leaderboards::OnUserLBNearbyEntriesFailed);
}

void OBLeaderboard::Clear(const std::string& id, std::optional<double> resetTo, const Params& params,
                          const std::string& tag) {
    BaseRequest request(POST, "leaderboards/clear", {}, tag);
    request.AddField("lb_id", id).AddField("action", resetTo ? "reset" : "clear");
    request.AddField("filter", params.empty() ? "all" : "params");
    if (resetTo) request.AddField("reset_score", NumberText(*resetTo));
    With(std::move(request), params)
        .Execute([=](const Json&) { Leaderboards::OnClearLBSuccess(id, tag); }, Leaderboards::OnClearLBFailed);
}
