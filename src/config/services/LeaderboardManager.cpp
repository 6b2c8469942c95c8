#include "config/services/LeaderboardManager.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "plugins/internet/NetworkUtil.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/util/CryptoUtil.h"

namespace {

std::map<LeaderBoardCategory, LeaderboardManager::Boards> cache;

std::string BoardAddress(const char* call) {
    std::string url = ProjectManager::Full(ProjectManager::GetInstance().leaderboardUrl);
    return url.empty() ? url : url + call;
}

LeaderboardManager::Boards ParseFriendScoreData(const Json& category) {
    LeaderboardManager::Boards boards;
    for (LeaderBoardType type : EnumValues<LeaderBoardType>())
        for (const Json& row : category[ToLower(NameOf(type))].Items()) {
            const Json& user = row["userDetail"];
            boards[type].push_back({row["id"].Text(), row["rank"].Text(), row["point"].Text(), user["name"].Text(),
                                    user["countryCode"].Text()});
        }
    return boards;
}

}  // namespace

std::int64_t LeaderboardPlayerDetail::GetScore() const { return ParseLong(score); }

void LeaderboardManager::PostScore(const std::string& id, std::int64_t score, const std::string& userName,
                                   const std::string& facebookId, const std::string& countryCode,
                                   engine::Callback<bool> callback) {
    Json body = Json::Object({{"id", id},
                              {"gameId", ProjectManager::GetInstance().GameId()},
                              {"point", std::to_string(score)},
                              {"facebookId", facebookId},
                              {"countryCode", countryCode},
                              {"userDetail", Json::Object({{"name", userName}, {"pic", ""}, {"lan", "en"}})}});
    NetworkUtil::WebRequest_Post(BoardAddress("submitScoreQV"), CryptoUtil::EncryptData(body.Print()), 20,
                                 [callback](const std::string& reply, const ResponseHeader&) {
                                     bool good = reply.find("status") != reply.npos && reply.find("ok") != reply.npos;
                                     if (callback) callback(good);
                                 });
}

void LeaderboardManager::GetLeaderboardFromServer(const std::string& userName, const std::string& userScore,
                                                  const LeaderboardRequestData& request,
                                                  engine::Callback<const Boards&> callback) {
    Json types = Json::List();
    for (LeaderBoardType type : request.lbType) types.Add(Number(type));
    if (request.lbType.empty()) types.Add(Number(LeaderBoardType::LIFETIME));
    Json body = Json::Object({{"id", request.id},
                              {"gameId", ProjectManager::GetInstance().GameId()},
                              {"friendList", request.friendList},
                              {"point", userScore},
                              {"facebookId", request.facebookId},
                              {"countryCode", request.countryCode},
                              {"count", request.count},
                              {"lbCategory", Number(request.lbCategory)},
                              {"lbType", types}});
    LeaderboardPlayerDetail player{request.id, "-", userScore, userName, request.countryCode};
    NetworkUtil::WebRequest_Post(
        BoardAddress("getLeaderboard"), body.Print(), 20,
        [callback, player, category = request.lbCategory](const std::string& reply, const ResponseHeader&) {
            const Json json = Json::Parse(reply).Or({});
            Boards boards = SortUserDetailsByScore(ParseFriendScoreData(json[ToLower(NameOf(category))]), player);
            for (auto& [type, rows] : boards) cache[category][type] = rows;
            if (callback) callback(boards);
        });
}

LeaderboardManager::Boards LeaderboardManager::SortUserDetailsByScore(Boards boards,
                                                                      const LeaderboardPlayerDetail& player) {
    for (auto& [type, rows] : boards) {
        std::stable_sort(rows.begin(), rows.end(), [](auto& a, auto& b) { return a.GetScore() > b.GetScore(); });
        if (std::any_of(rows.begin(), rows.end(), [&](auto& row) { return row.id == player.id; })) continue;
        if (!rows.empty()) rows.pop_back();
        rows.push_back(player);
    }
    return boards;
}

LeaderboardManager::Rows LeaderboardManager::GetLeaderboardFromCache(LeaderBoardCategory category,
                                                                     LeaderBoardType type) {
    const Rows* rows = cache[category].Find(type);
    return rows ? *rows : Rows();
}
