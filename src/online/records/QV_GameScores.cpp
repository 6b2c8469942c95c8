/*
 * Turns the service's answer for one leaderboard into rows for users or alliances, and finds the
 * row that stands for the player. Each row is first identified by Whose and then given its points
 * and rank by ReadRow. The lists are read before the player's row, because they show whether the
 * board belongs to alliances, and a player's row without a user then needs the alliance's names.
 */
#include "online/records/QV_GameScores.h"

#include <algorithm>

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"

QV_GameScore::QV_GameScore(const QV_Person& whose) : QV_Person(whose), timestamp(GameClock::Seconds()) {}
void QV_GameScore::CopyFromClan(const std::string& id, const std::string& title, const std::string& sign) {
    clanId = id, userName = name = title, customData = sign, IsClanBased = true;
}

// Reads the user or the alliance of a row. Attributes that no player has show that it is an alliance. Null for a user
// without a name.
static Ptr<QV_GameScore> Whose(const Json& told) {
    const Json& clan = told["attribs"];
    if (!clan.Has("id") || !clan.Has("name") || !clan.Has("tag")) {
        auto user = engine::FromJson<Ptr<QV_User>>(told);
        return user ? Make<QV_GameScore>(**user) : nullptr;
    }
    auto row = Make<QV_GameScore>(QV_Person());
    row->CopyFromClan(clan["id"].Text(), clan["name"].Text(), clan["customData"].Text());
    return row;
}
// Fills in a row of a leaderboard. `score` is the name of the field that has the row's points.
static Ptr<QV_GameScore> ReadRow(const Json& row, const std::string& score, Ptr<QV_GameScore> read) {
    if (!read) return nullptr;
    // "rank" is preferred, and "rank_global" is used if it holds no number.
    read->score = row[score].Double(), read->rank = row["rank"].Long(row["rank_global"].Long());
    const Json& change = row.Has("global_delta") ? row["global_delta"] : row["delta"];
    // Without a change in the answer, `delta` stays null, and DidPlayed then returns false.
    if (change) read->delta = change.Long();
    return read;
}

void QV_GameScores::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json boards = node.Copy();
    // The only member's name is also the field with the points: in {"wins": {...}}, each row's
    // score is read from "wins".
    if (boards.Members().size() != 1) return reader.Misfit(node, "one board");
    const auto& [field, board] = boards.Members()[0];
    if (!board.IsObject()) return reader.Misfit(node, "a board");  // otherwise the leaderboard would look empty
    totalEntries = board["total_entries"].Long(-1), totalScore = board["total_score"].Double(-1);
    timestamp = GameClock::Seconds();
    auto rows = [&, &field = field](const Json& list) {
        List<QV_GameScore> read;
        // A row without a rank is reported, but the loop below still reads it.
        for (const Json& row : list.Items())
            if (!row.Has("rank") && !row.Has("rank_global")) reader.Misfit(node, "rows with a place");
        for (const Json& row : list.Items())
            if (auto known = ReadRow(row, field, Whose(row.Has("user") ? row["user"] : row)))
                bIsClanBased |= known->IsClanBased, read.push_back(known);
        return read;
    };
    // If the board has "top", that is the global list, and "global" holds the rows near the
    // player. Otherwise "global" is the global list itself, and `nearBy` isn't filled.
    bool isAround = board.Has("top");
    global = rows(board[isAround ? "top" : "global"]), friends = rows(board["friends"]);
    if (isAround) nearBy = rows(board["global"]);
    Ptr<QV_Player> player = QV_SignedIn::Player();
    const Json &own = board["you"], &named = own["user"];
    // An answer without a user in "you" means the signed-in player, whose own record then supplies
    // the names.
    you = ReadRow(own, field, named ? Whose(named) : Make<QV_GameScore>(player ? *player : QV_Person()));
    if (!you) return reader.Misfit(node, "a board with the player's row");
    if (named || !bIsClanBased || !player || !player->HasJoinedClan()) return;
    you->CopyFromClan(player->clanId, player->clanName, player->clan ? player->clan->customData : "");
}

Ptr<QV_GameScore> QV_GameScores::Own() const {
    const std::string alliance = QV_SignedIn::ClanId();
    // The player may have changed alliance since taking part. The present alliance is then looked
    // up in the global list, and the result is null if it has no row there.
    if (!you || !you->IsClanBased || you->clanId == alliance) return you;
    auto row = std::ranges::find(global, alliance, [](auto& one) { return one->clanId; });
    return row == global.end() ? nullptr : *row;
}
