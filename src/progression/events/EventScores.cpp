#include "progression/events/EventScores.h"

#include <algorithm>

#include "config/GameSwitches.h"
#include "core/GameTypes.h"
#include "core/TextRecord.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/KeptCalls.h"
#include "progression/MapPosition.h"
#include "progression/versus/BotNames.h"

ScoresCached::Place ScoresCached::GetScore(std::string_view lb_id) const {
    const Place* place = scores.Find(lb_id);
    return place ? *place : Place();
}
bool ScoresCached::DidPlayed(std::string_view lb_id) const {
    Place place = GetScore(lb_id);
    return place.IsValid() && place.score != 0;
}
std::string ScoresCached::Pack() const {
    std::string text;
    for (auto& [board, place] : scores)
        if (place.IsValid()) text += TextRecord::Pack(place, ";") + "#";
    return text;
}
void ScoresCached::Load(std::string_view text) {
    std::vector<Place> places;
    TextRecord::LoadList(text, places, "#", ";");
    scores.clear();
    for (Place& place : places)
        if (!place.board.empty()) scores[place.board] = place;
}

void Scores::OnTaken() {
    for (ScoreData& score : scores) ++score.fights;
}
void Scores::Accept(double points) {
    for (ScoreData& score : scores) score.accepted += points;
}

void Scores::Update(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, double score, double most) {
    auto known = std::ranges::find(scores, board.id, &ScoreData::LBID);
    if (known == scores.end()) {  // a new device gets the whole score at once, so it isn't checked
        scores.push_back({score, score, score, 0, board.id});
        return;
    }
    bool isWrong = known->ValidScore != known->Score;  // the service may not have received the correction
    if (known->Score == score) return isWrong && !known->isTakenBack ? RevertScore(league, board, *known) : void();
    known->PrevScore = std::exchange(known->Score, score);
    // Allows more points after a lost connection, because those of several fights may arrive together.
    most = std::max(most * std::max(1, std::exchange(known->fights, 0)), std::exchange(known->accepted, 0.0));
    if (most > 0 && known->Score - known->PrevScore > most) RevertScore(league, board, *known);
    else known->ValidScore = known->Score, known->isTakenBack = false;
}

void Scores::RevertScore(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, ScoreData& score) {
    score.isTakenBack = true;
    if (board.bIsClanBased) return;
    double amount = board.scoreSaveType == QV_Score_Save_Type::Add ? score.ValidScore - score.Score : score.ValidScore;
    PostBoardScore(league, board, amount);
}

std::string Scores::Pack() const { return TextRecord::PackList(scores, "#", ";"); }
void Scores::Load(std::string_view text) {
    TextRecord::LoadList(text, scores, "#", ";");
    std::erase_if(scores, [](const ScoreData& score) { return score.LBID.empty(); });
}

[[maybe_unused]] static const bool isKnown = KeptCalls::Learn<UpdateProfileScores>();

void PostBoardScore(const Ptr<QV_League>& league, const QV_LeaderboardConfig& board, double amount, Callback<bool> done,
                    bool isKept, std::string_view gameType, const std::string& callId) {
    auto send = [&](const auto& call) { isKept ? KeptCalls::Own().Ask(call, done) : AskService(call, done, callId); };
    if (board.bIsSessionBased) {
        auto opponent = QV_User::Create(BotNames::Opponent(), QV_Login_Type::UserName);
        auto session = opponent ? QV_Session::Create(*opponent, nullptr, league) : nullptr;
        if (!session) return done(false);
        session->gameType = gameType.empty() ? NameOf(MapPosition::Mode()) : gameType;
        session->from.score = amount;
        session->result = QV_Result_Type::Win;
        session->bTempSession = GameSwitches::Now().m_obTempSessionEnabled == 1;
        send(SendSession::Of(*session));
    } else if (board.bIsLeagueBased || board.bIsProfileScoreBased) {
        std::string value = NumberText(amount);
        if (board.scoreSaveType == QV_Score_Save_Type::Add && amount >= 0) value = "+" + value;
        send(UpdateProfileScores::Own({{board.scoreParam(), value}}, league->id));
    }
}
