// Scores of the player and of others.
#include "engine/base/Text.h"
#include "online/backend/BackendEvents.h"
#include "online/backend/OBException.h"
#include "online/backend/OBUser.h"
#include "online/clan/QV_Clan.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/service/QV_Competition.h"

using S = QV_AsyncMultiplayer;

void S::UpdateProfileScores(Text user, TextMap scores, Text leagueId, Tag tag) {
    if (scores.empty() || user.empty() || !isPlayerValid() || !InitialCheck(tag)) return;
    for (auto& [name, value] : scores) {
        if (value.starts_with("--")) value = engine::Replace(value, "--", "-");
        if (value.starts_with("++")) value = engine::Replace(value, "++", "+");
    }
    if (player->IsMatched(user) && !scores.contains("days")) scores["days"] = NumberText(player->joinedDays);
    GetUser(QV_Login_Type::UserName, user)
        ->UpdateScores(scores, IsNumeric(leagueId) ? leagueId : "", tag.empty() ? user : tag);
}
void S::GetProfileScores(Text user, Tag tag) {
    if (!user.empty() && isPlayerValid() && InitialCheck(tag))
        GetUser(QV_Login_Type::UserName, user)->RefreshScores(tag.empty() ? user : tag);
}
void S::GetProfileScores(Ptr<QV_User> user, Tag tag) {
    if (user) GetProfileScores(user->userName, tag);
}

Ptr<QV_ProfileScores> S::ProcessScores(const OBUser& user) {
    if (!isPlayerValid()) return nullptr;
    if (!IsPlayers(user)) return QV_ProfileScores::Create(user);
    player->profileScores->CopyFrom(user);
    return player->profileScores;
}

// A board's row had asked for them.
void S::UpdateRows(Ptr<QV_ProfileScores> scores, Tag tag) {
    std::vector<std::string> row = Split(tag, ';');
    if (row[0] != QV_GameScore::ScoresTag || row.size() < 3) return;
    if (competition_->gameScores) competition_->gameScores->UpdateProfileScores(scores, row[1]);
    if (competition_->gameScore) competition_->gameScore->UpdateProfileScores(scores, row[1]);
}

void S::WireScores() {
    using Events::Scores;
    auto read = [this](Ptr<OBUser> user, const OBProfileScores&, Tag tag) {
        Ptr<QV_ProfileScores> scores = ProcessScores(*user);
        if (scores) UpdateRows(scores, tag);
        return scores;
    };
    Forward(Scores::OnProfileScoresUpdated, OnUpdateProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoresRetrieved, OnGetProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoreUpdateFailed, OnUpdateProfileScoresFailureEvent);
    Forward(Scores::OnProfileScoresRetrievalFailed, OnGetProfileScoresFailureEvent);
}
