#include "config/services/LeaderboardManager.h"

#include <algorithm>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "platform/internet/AskWebService.h"
#include "platform/manager/PlayerKey.h"
#include "platform/manager/ProjectManager.h"
#include "platform/util/CryptoUtil.h"

namespace {

using BoardRow = LeaderboardPlayerDetail;

constexpr int RowsWanted = 50;

std::string Address(const char* call) {
    return ProjectManager::Full(ProjectManager::GetInstance().leaderboardUrl) + call;
}

Json Request(const LeaderboardManager::Player& player) {
    return Json::Object(
        {{"id", player.id},
         {"gameId", ProjectManager::GetInstance().GameId()},
         {"point", std::to_string(player.score)},
         {"countryCode", player.countryCode},
         {"userDetail",
          Json::Object({{"name", player.name}, {"pic", ""}, {"lan", "en"}, {"countryCode", player.countryCode}})}});
}

std::vector<BoardRow> ReadBoard(const Json& sent, const LeaderboardManager::Player& player) {
    std::vector<BoardRow> rows;
    for (const Json& row : sent.Items())
        rows.push_back({row["id"].Text(), row["userDetail"]["name"].Text(), row["userDetail"]["countryCode"].Text(),
                        row["rank"].Int(), row["point"].Long(), row["is_bot"].Bool()});
    StableSort(rows, std::greater(), &BoardRow::score);
    if (std::ranges::count(rows, player.id, &BoardRow::id) > 0) return rows;
    if (!rows.empty()) rows.pop_back();
    rows.push_back({player.id, player.name, player.countryCode, 0, player.score});
    return rows;
}

}  // namespace

void LeaderboardManager::PostScore(const Player& player, engine::Callback<bool> callback) {
    std::string body = CryptoUtil::EncryptData(Request(player).Print());
    HttpRequest request = HttpRequest::PostJson(Address("submitScoreQV"), body, 20);
    PlayerKey::AddTo(request, {ProjectManager::ServiceAddress()});
    AskWebService(std::move(request), [callback](const std::string& told) {
        const bool isKept = Json::Parse(told).Or({})["status"].Text() == "ok";
        if (!isKept) Log::Debug("Leaderboard", "the score isn't kept: {}", told);
        callback(isKept);
    });
}

void LeaderboardManager::GetLeaderboardFromServer(const Player& player, LeaderBoardCategory category,
                                                  engine::Callback<const Boards&> callback,
                                                  const std::vector<std::string>& friends) {
    Json request = Request(player), types = Json::List();
    for (LeaderBoardType type : engine::EnumValues<LeaderBoardType>()) types.Add(Number(type));
    request.Set("lbCategory", Number(category)), request.Set("lbType", types), request.Set("count", RowsWanted);
    request.Set("friendList", engine::Join(friends, ","));
    AskWebService(HttpRequest::PostJson(Address("getLeaderboard"), request.Print(), 20), [player, category, callback](
                                                                                             const std::string& told) {
        Boards boards;
        Json sent = Json::Parse(told).Or({})[engine::ToLower(NameOf(category))];
        if (!told.empty() && !sent) Log::Debug("Leaderboard", "the boards can't be read: {}", told);
        for (LeaderBoardType type : engine::EnumValues<LeaderBoardType>())
            if (const Json& board = sent[engine::ToLower(NameOf(type))]; board.IsList() && board.Size() > 0)
                boards[type] = ReadBoard(board, player);
        callback(boards);
    });
}
