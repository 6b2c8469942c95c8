#include "Asked.h"
#include "OnlineFixture.h"
#include "engine/base/Json.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/records/BoardCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncRewards.h"

using State = QV_Session_State;

class Competition : public OnlineService {
protected:
    void Play(const std::string& opponent, QV_Result_Type result, double score, Ptr<QV_League> league = nullptr,
              Ptr<QV_Session> revenge = nullptr) {
        QV_User other;
        other.userName = opponent;
        Ptr<QV_Session> session = QV_Session::Create(other, revenge, league);
        session->result = result, session->from.score = score, session->bTempSession = league != nullptr;
        ASSERT_TRUE(Asked(SendSession::Of(*session)));
    }
    Ptr<QV_Session> Newest() {
        EXPECT_TRUE(Asked(GetSessions{.user = S::Me()}));
        auto& sessions = S::Instance->player->sessions->sessionList;
        return sessions.empty() ? nullptr : sessions.front();
    }
    Ptr<QV_League> OfMode(const char* mode) {
        for (auto& league : S::Instance->player->leagues->RunningLeagues())
            for (auto& block : league->customConfigs)
                if (block["mode"].Text() == mode) return league;
        return nullptr;
    }
    void Later(std::int64_t seconds) {
        now += seconds;
        EXPECT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    }
};

TEST_F(Competition, WhoWasBeatenTakesRevengeOnce) {
    ASSERT_TRUE(SignUp("ben"));
    Begin();
    ASSERT_TRUE(SignUp("ana"));
    Play("ben", QV_Result_Type::Win, 300);
    EXPECT_EQ(Newest()->UserResult(), QV_Result_Type::Win);
    EXPECT_FALSE(Newest()->CanTakeRevenge());

    Begin();
    ASSERT_TRUE(Comes(S::OnLoginSuccessEvent, [] { S::Instance->Login("ben", QV_Login_Type::UserName); }));
    Ptr<QV_Session> lost = Newest();
    ASSERT_TRUE(lost);
    EXPECT_EQ(lost->OppnName(), "ana");
    EXPECT_EQ(lost->UserResult(), QV_Result_Type::Loss);
    EXPECT_EQ(lost->result, QV_Result_Type::Loss);
    ASSERT_TRUE(lost->CanTakeRevenge());
    Play("ana", QV_Result_Type::Win, 310, nullptr, lost);
    EXPECT_EQ(lost->state(), State::RevengeTakenAgainst);
    EXPECT_FALSE(S::Instance->player->sessions->sessionList.front()->CanTakeRevenge());
}

TEST_F(Competition, OneSearchOffersSeveralOpponents) {
    ASSERT_TRUE(SignUp("ana"));
    AsyncMatchMaking matches;
    std::vector<std::string> offered;
    int searches = 0;
    S::OnSuccessEvent.Add(this, [&] { ++searches; });
    for (int i = 1; i <= 4; ++i) {
        matches.FindMatch(3, {}, {this, [&](Ptr<QV_User> user) { offered.push_back(user->userName); }});
        ASSERT_TRUE(RunUntil([&] { return int(offered.size()) == i; }, 10));
    }
    EXPECT_EQ(searches, 2);
    EXPECT_NE(offered[0], offered[1]);
    EXPECT_NE(offered[1], offered[2]);
}

TEST_F(Competition, AnEventIsPlayedRankedAndRewardedOnce) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVP_EVENT");
    ASSERT_TRUE(league);
    ASSERT_TRUE(
        Comes(QV_AsyncLeagues::OnExistingLeaguesEvent, [&] { QV_AsyncLeagues::Instance->SelectLeague(league); }));
    EXPECT_TRUE(QV_AsyncLeagues::Instance->IsLeagueInExisting(*league));
    Play("Bot_01", QV_Result_Type::Win, 1e6, league);
    Play("Bot_02", QV_Result_Type::Loss, 250, league);
    EXPECT_FALSE(Newest());  // such fights stay out of the history

    std::string board = league->leaderboardConfigs.at(0)->id;
    Ptr<QV_GameScores> shown = *Asked(GetBoardAround::Own(board, 10, 5));
    EXPECT_EQ(shown->you->score, 1'000'250);
    EXPECT_EQ(shown->you->rank, 1);
    EXPECT_EQ(shown->global.at(0)->userName, "ana");
    shown = *Asked(GetBoardAround::Own(board, 3, 5, {{"user.segment.segment_id", "other"}}));
    EXPECT_FALSE(shown->you->DidPlayed()) << "he is not in that group";

    List<QV_LeagueRewardData> rewards;
    int handedOver = 0;
    QV_AsyncRewards::OnCanProcessLeagueRewards.Add(this, [&](const List<QV_LeagueRewardData>& found) {
        rewards = found, ++handedOver;
        if (handedOver == 2) found.at(0)->bIsRewarded = true;  // the first time nobody could grant it
    });
    Later(7 * 86400);
    ASSERT_TRUE(RunUntil([&] { return league->Status() == QV_LeagueStatus::Completed; }, 10));
    for (int i = 1; i <= 2; ++i) {
        QV_AsyncRewards::Instance->CheckForLeagueRewards();
        Later(30);
        ASSERT_TRUE(RunUntil([&] { return handedOver == i; }, 40));
        EXPECT_EQ(rewards.at(0)->you->rank, 1);
    }
    EXPECT_FALSE(QV_AsyncLeagues::Instance->IsLeagueInExisting(*league));
    EXPECT_TRUE(QV_AsyncLeagues::Instance->IsLeagueInPast(*league));
    QV_AsyncRewards::Instance->CheckForLeagueRewards();
    Later(30);
    engine::RunFrames(600);
    EXPECT_EQ(handedOver, 2);
}

TEST_F(Competition, AnEventThatBeginsMeanwhileIsFound) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncNotices::Instance->StartPollingNotifications(); }));
    std::string before = OfMode("PVE_EVENT")->id;
    Later(7 * 86400);
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncNotices::Instance->PollNotificationsOnce(); }));
    ASSERT_TRUE(RunUntil([&] { return OfMode("PVE_EVENT") && OfMode("PVE_EVENT")->id != before; }, 10));
    EXPECT_EQ(S::Instance->player->leagues->GetLeague(before)->Status(), QV_LeagueStatus::Completed);
}

TEST_F(Competition, OthersWorkOnTheGoalsOfTheWeekToo) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    const List<QV_League> running = S::Instance->player->leagues->RunningLeagues();
    auto week = std::ranges::find(running, "This Week", [](auto& league) { return league->name; });
    ASSERT_TRUE(week != running.end());
    Later(86400);
    EXPECT_GT((*Asked(GetBoard::Own((*week)->leaderboardConfigs.at(0)->id, 50)))->global.size(), 10u);
}

TEST_F(Competition, AClearedBoardBeginsAgain) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVE_EVENT");
    std::string board = league->leaderboardConfigs.at(0)->id;
    auto read = [&]() -> double {
        Ptr<QV_GameScores> shown = *Asked(GetBoardAround::Own(board, 10, 5));
        return shown->you->DidPlayed() ? shown->you->score : -1;
    };
    AskService(UpdateProfileScores::Own({{"pts", "+40"}}, league->id));
    EXPECT_TRUE(RunUntil([&] { return read() == 40; }, 10));
    EXPECT_TRUE(Asked(ClearBoard::To(board, 5)));
    EXPECT_EQ(read(), 5);
    EXPECT_TRUE(Asked(ClearBoard::To(board, {})));
    EXPECT_EQ(read(), -1);
}
