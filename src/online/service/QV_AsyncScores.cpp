#include "online/service/QV_AsyncScores.h"

#include "engine/base/Text.h"
#include "online/backend/OBUser.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncBoards.h"
#include "online/service/QV_AsyncMultiplayer.h"

void QV_AsyncScores::UpdateProfileScores(Text user, TextMap scores, Text leagueId, Tag tag) {
    if (scores.empty() || user.empty() || !isPlayerValid() || !InitialCheck(tag)) return;
    for (auto& [name, value] : scores) {
        if (value.starts_with("--")) value = engine::Replace(value, "--", "-");
        if (value.starts_with("++")) value = engine::Replace(value, "++", "+");
    }
    if (Player()->IsMatched(user) && !scores.contains("days")) scores["days"] = NumberText(Player()->joinedDays);
    UserNamed(user)->UpdateScores(scores, QV_AsyncMultiplayer::IsNumeric(leagueId) ? leagueId : "",
                                  tag.empty() ? user : tag);
}
void QV_AsyncScores::GetProfileScores(Text user, Tag tag) {
    if (!user.empty() && isPlayerValid() && InitialCheck(tag)) UserNamed(user)->RefreshScores(tag.empty() ? user : tag);
}

void QV_AsyncScores::Created() {
    using Events::Scores;
    auto read = [](Ptr<OBUser> user, const OBProfileScores&, Tag tag) {
        if (!isPlayerValid()) return Ptr<QV_ProfileScores>();
        if (IsPlayers(*user)) Player()->profileScores->CopyFrom(*user);
        auto scores = IsPlayers(*user) ? Player()->profileScores : QV_ProfileScores::Create(*user);
        QV_AsyncBoards::Instance->UpdateProfileScores(scores, tag);
        return scores;
    };
    Forward(Scores::OnProfileScoresUpdated, OnUpdateProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoresRetrieved, OnGetProfileScoresSuccessEvent, read);
    Forward(Scores::OnProfileScoreUpdateFailed, OnUpdateProfileScoresFailureEvent);
    Forward(Scores::OnProfileScoresRetrievalFailed, OnGetProfileScoresFailureEvent);
}
