// Rows of boards.
#include "online/records/QV_GameScores.h"

#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

Ptr<QV_GameScore> QV_GameScore::Create(const QV_User& user) {
    auto row = Make<QV_GameScore>();
    row->userName = user.userName, row->name = user.name, row->firstName = user.firstName;
    row->lastName = user.lastName, row->email = user.email, row->country = user.country, row->picUrl = user.picUrl;
    row->customData = user.customData, row->extras = user.extras, row->profileScores = user.profileScores;
    row->bLocked = user.bLocked, row->bIsBot = user.bIsBot, row->timestamp = GameClock::Seconds();
    return row;
}

bool QV_GameScore::IsMatched(const std::string& other) const { return QV_AsyncMultiplayer::IsMatched(userName, other); }

void QV_GameScore::CopyFromClan(const std::string& id, const std::string& title) {
    clanId = id, userName = name = title, IsClanBased = true;
}

Ptr<QV_User> QV_GameScore::GetUser() {
    if (userName.empty()) return nullptr;
    auto user = Make<QV_User>();
    user->userName = userName, user->picUrl = picUrl, user->firstName = firstName, user->lastName = lastName;
    user->email = email, user->country = country, user->customData = customData, user->extras = extras;
    user->bLocked = bLocked;
    user->name = QV_AsyncMultiplayer::GetName(userName, firstName, lastName, email);
    if (IsClanBased) user->clanName = userName, user->clanId = clanId;
    if (!profileScores) {
        profileScores = Make<QV_ProfileScores>();
        profileScores->userName = userName, profileScores->name = user->name;
    }
    user->profileScores = profileScores;
    if (!profileScores->country.empty()) user->country = profileScores->country;
    user->latitude = profileScores->latitude, user->longitude = profileScores->longitude;
    return user;
}

// ---- A whole board ----

// An alliance is told by the attributes that no player has.
static Ptr<QV_GameScore> Whose(const Json& told) {
    const Json& clan = told["attribs"];
    if (!clan.Has("id") || !clan.Has("name") || !clan.Has("tag")) {
        auto user = engine::FromJson<Ptr<QV_User>>(told);
        return user ? QV_GameScore::Create(**user) : nullptr;
    }
    auto row = Make<QV_GameScore>();
    row->CopyFromClan(clan["id"].Text(), clan["name"].Text());
    row->customData = clan["customData"].Text();  // its sign
    return row;
}
// The service names the score after the board's field, which differs from board to board.
static Ptr<QV_GameScore> ReadRow(const Json& row, const std::string& score, Ptr<QV_GameScore> read) {
    if (!read) return nullptr;
    read->score = row[score].Double(), read->rank = row["rank"].Long(row["rank_global"].Long());
    read->rankFriends = row["rank_friends"].Long();
    const Json& change = row.Has("global_delta") ? row["global_delta"] : row["delta"];
    if (change) read->delta = change.Long();
    return read;
}

void QV_GameScores::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json boards = node.Copy();
    if (boards.Size() != 1) return reader.Misfit(node, "one board");
    const auto& [field, board] = boards.Members()[0];
    totalEntries = board["total_entries"].Long(-1), totalScore = board["total_score"].Double(-1);
    timestamp = GameClock::Seconds();
    auto rows = [&, &field = field](const Json& list) {
        List<QV_GameScore> read;
        for (const Json& row : list.Items())  // friends stand in the row itself
            if (auto known = ReadRow(row, field, Whose(row.Has("user") ? row["user"] : row))) read.push_back(known);
        return read;
    };
    bool isAround = board.Has("top");
    global = rows(board[isAround ? "top" : "global"]), friends = rows(board["friends"]);
    if (isAround) nearBy = rows(board["global"]);
    bIsClanBased = !global.empty() && global.front()->IsClanBased;
    Ptr<QV_Player> player = QV_SignedIn::Player();
    you = ReadRow(board["you"], field, QV_GameScore::Create(player ? *player : QV_User()));
    if (bIsClanBased && player && player->HasJoinedClan()) you->CopyFromClan(player->clanId, player->clanName);
}

void QV_GameScores::SetId(const std::string& board) {
    id = board;
    auto name = [this](QV_GameScore& row) {
        row.id = id, row.totalEntries = totalEntries, row.totalScore = totalScore;
    };
    if (you) name(*you);
    for (auto* rows : {&global, &friends, &nearBy})
        for (auto& row : *rows) name(*row);
}
