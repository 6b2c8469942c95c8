#include "online/records/ScoreCalls.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreFields.h"

void ScoreValues::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    clear();
    const engine::Json told = node.Copy();
    if (told && !told.IsObject()) return reader.Misfit(node, "scores");
    for (auto& [name, value] : told.Members())
        if (auto score = engine::FromJson<double>(value); value && score) (*this)[name] = *score;
        else engine::Log::Warn("Online", "Null Profile score at key: {}", name);
}

UpdateProfileScores UpdateProfileScores::Own(TextMap scores, const std::string& leagueId) {
    if (QV_SignedIn::isPlayerValid() && !scores.contains("days"))
        scores["days"] = NumberText(QV_SignedIn::Player()->joinedDays);
    FoldSigns(scores);
    return {QV_SignedIn::Me(), QV_SignedIn::IsNumeric(leagueId) ? leagueId : "", scores};
}
void UpdateProfileScores::Keep(const Reply& now) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    if (now.profile_scores) KeepOwnScores(*now.profile_scores);
    else ChangeScoreFields(scores, *QV_SignedIn::Player()->profileScores);
    // Fetches the alliance's scores, too, because other members may have changed them.
    if (QV_SignedIn::Clan()) AskService(GetClanProfileScores{QV_SignedIn::ClanId(), QV_SignedIn::Me()});
}
void KeepOwnScores(const Amounts& scores) { CopyScoreFields(scores, *QV_SignedIn::Player()->profileScores); }

void SendProfileScores(TextMap scores) { AskService(UpdateProfileScores::Own(std::move(scores))); }
