// Rows of boards.
#include "online/records/QV_GameScores.h"

#include "core/GameClock.h"
#include "online/backend/OBLeaderboard.h"
#include "online/clan/QV_Clan.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

namespace {
Ptr<QV_Player> PlayerNow() {
    return QV_AsyncMultiplayer::Instance ? QV_AsyncMultiplayer::Instance->player : Ptr<QV_Player>();
}
}  // namespace

Ptr<QV_GameScore> QV_GameScore::Create(const LBEntry& entry, std::int64_t totalEntries, double totalScore) {
    if (!entry.user) return nullptr;
    const OBUser& user = *entry.user;
    auto row = Make<QV_GameScore>();
    row->IsClanBased = user.Attribute("tag") && user.Attribute("name") && user.Attribute("id");
    row->userName = row->IsClanBased ? profile::Text(user, "name") : user.UserName();
    if (row->IsClanBased) row->clanId = profile::Text(user, "id");
    row->score = entry.score, row->rank = entry.rank, row->rankFriends = entry.rank_friends,
    row->delta = entry.pos_delta;
    row->totalEntries = totalEntries, row->totalScore = totalScore;
    row->timestamp = GameClock::Seconds();
    row->firstName = profile::Text(user, "first_name"), row->lastName = profile::Text(user, "last_name");
    if (row->firstName.empty()) row->firstName = profile::Text(user, "fname");
    if (row->lastName.empty()) row->lastName = profile::Text(user, "lname");
    row->customData = profile::Text(user, "customData"), row->extras = profile::Text(user, "extras");
    row->email = profile::Text(user, "email"), row->country = profile::Text(user, "country");
    row->bLocked = ParseBool(profile::Text(user, "locked"));
    row->bIsBot = user.IsBot();
    row->profileScores = QV_ProfileScores::Create(user);
    row->picUrl = user.picture_url();
    using DisplayName = QV_ServerLayer::DisplayName;
    DisplayName rule = row->firstName.empty() ? DisplayName::Default : DisplayName::FirstName;
    row->name = QV_AsyncMultiplayer::GetName(profile::Named(profile::Text(user, "display_name"), rule), row->userName,
                                             row->firstName, row->lastName, row->email);
    return row;
}

bool QV_GameScore::IsMatched(const std::string& other) const { return QV_AsyncMultiplayer::IsMatched(userName, other); }

void QV_GameScore::CopyFromClanEntry(const QV_GameScore& row) {
    if (!row.IsClanBased) return;
    userName = name = row.userName;
    IsClanBased = true;
    clanId = row.clanId;
}
void QV_GameScore::CopyFromClan(const QV_Clan& clan) {
    if (!clan.IsValid()) return;
    userName = name = clan.name;
    IsClanBased = true;
    clanId = clan.id;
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

QV_GameScores::QV_GameScores() : timestamp(GameClock::Seconds()) {}

void QV_GameScores::PopulateYou(const LBEntry& entry, std::int64_t entries, double score) {
    if (Ptr<QV_GameScore> row = QV_GameScore::Create(entry, entries, score)) {
        row->id = id;
        you = row;
    }
}

void QV_GameScores::Populate(List<QV_GameScore>& rows, const OBLeaderboard& board) {
    Ptr<QV_Player> player = PlayerNow();
    for (const LBEntry& entry : board.entries) {
        Ptr<QV_GameScore> row = QV_GameScore::Create(entry, board.total_entries, board.total_score);
        if (!row) continue;
        bIsClanBased = bIsClanBased || row->IsClanBased;
        row->id = board.lb_id.empty() ? id : board.lb_id;
        rows.push_back(row);
        if (!you) continue;
        if (you->id.empty()) you->id = row->id;
        if (bIsClanBased && !you->IsClanBased && player && player->IsJoinedToClan(row->clanId))
            you->CopyFromClanEntry(*row);
    }
    if (you && bIsClanBased && !you->IsClanBased && player && player->IsMatched(you->userName) &&
        player->HasJoinedClan())
        you->CopyFromClan(*player->clan);
}

void QV_GameScores::Clear() {
    bool ofClans = bIsClanBased;
    *this = {};
    bIsClanBased = ofClans, timestamp = 0;
}
