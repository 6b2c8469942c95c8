#include "online/records/QV_LeagueConfigs.h"

#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_Player.h"

QV_ConfigBlock::QV_ConfigBlock(const Json& block) {
    Json trimmed = Json::Object();
    for (auto& [key, value] : block.Members()) trimmed.Set(Trim(key), value);
    data = std::make_shared<const Json>(std::move(trimmed));
}
const Json& QV_ConfigBlock::operator[](const char* key) const { return (*data)[key]; }

QV_PlatformConfig::QV_PlatformConfig(const Json& block)
    : QV_ConfigBlock(block), game_id(block["game_id"].Text()), device(block["device"].Text()) {}
bool QV_PlatformConfig::IsCrossPlatform() const {
    return !game_id.empty() && (device.empty() || engine::EqualsIgnoreCase(device, "none"));
}

QV_GroupConfig::QV_GroupConfig(const Json& block) : QV_ConfigBlock(block) {
    for (auto& [key, value] : data->Members()) {
        if (key != "user" && key != "groups:clan") continue;
        (key == "user" ? IsUserBased : IsClanBased) = true;
        if (value["segment_size"]) groupSize = ParseInt(value["segment_size"].Text(), groupSize);
    }
}

QV_LeaderboardConfig::QV_LeaderboardConfig(const Json& block)
    : id(block["lb_id"].Text()),
      name(block["lb_name"].Text()),
      description(block["lb_description"].Text()),
      field(block["lb_field"].Text()),
      extra_param(block["lb_params"][0].Text()),
      totalEntries(block["total_entries"].Long(-1)),
      totalScore(block["total_score"].Double(-1)),
      bIsClanBased(block["lb_target"].Text() == "groups:clan") {
    bIsSessionBased = field.find("session.data[") != field.npos;
    bIsLeagueBased = field.find("league_scores[") != field.npos;
    bIsProfileScoreBased = !bIsLeagueBased && field.find("scores[") != field.npos;
    const std::string order = block["lb_save_order"].Text();
    if (order == "replace") scoreSaveType = QV_Score_Save_Type::Replace;
    if (order == "add") scoreSaveType = QV_Score_Save_Type::Add;
    if (block["user_rank"].IsObject()) ReadYou(block["user_rank"]);
}

void QV_LeaderboardConfig::ReadYou(const Json& row) {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    you = Make<QV_GameScore>(player ? *player : QV_Person());
    if (bIsClanBased && player && player->HasJoinedClan())
        you->CopyFromClan(player->clanId, player->clanName, player->clan ? player->clan->customData : "");
    you->rank = row["rank_global"].Long();
    you->score = row["score"].Double();
    if (row["global_delta"]) you->delta = row["global_delta"].Long();
}
void QV_LeaderboardConfig::Follow(Ptr<QV_GameScores> told) {
    gameScores = told, you = told->you;
    totalEntries = told->totalEntries, totalScore = told->totalScore;
}

void QV_LeaderboardConfig::KeepFrom(const QV_LeaderboardConfig& before) {
    if (!gameScores) gameScores = before.gameScores;
    if (!you) you = before.you;
    if (totalEntries < 0) totalEntries = before.totalEntries;
    if (totalScore < 0) totalScore = before.totalScore;
}

std::string QV_LeaderboardConfig::scoreParam() const {
    std::string name = engine::Replace(field, bIsLeagueBased ? "league_scores" : "scores", "");
    for (const char* sign : {"[", "]", "'"}) name = engine::Replace(name, sign, "");
    return Trim(name);
}
