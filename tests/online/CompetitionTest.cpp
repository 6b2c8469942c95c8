#include "Asked.h"
#include "OnlineFixture.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "localservice/Friends.h"
#include "localservice/Groups.h"
#include "localservice/ServiceRoutes.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncMatchMaking.h"
#include "online/records/BoardCalls.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GroupConfig.h"
#include "online/records/MatchCalls.h"
#include "online/records/NoticeCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_Session.h"
#include "online/records/QV_Sessions.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncRewards.h"
#include "progression/EpisodeData.h"
#include "progression/PlayedSession.h"
#include "progression/PvEProgressionData.h"
#include "progression/events/ConditionalConfigs.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ScoreSubmission.h"
#include "progression/versus/EventSpecificData.h"
#include "progression/versus/PvPProgressionData.h"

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
    // Starts a service with a single event, which begins again as soon as it ends, and signs up a player. Returns the
    // event.
    Ptr<QV_League> Offered(const std::string& config) {
        const std::string folder = TestFolder() + "/offered";
        const std::string plan = R"({"type_id": "20", "every_days": 28, "days": 28, "name": "Night of Steel",)";
        EXPECT_TRUE(
            Files::WriteWhole(folder + "/events.json", R"({"events": [)" + plan + R"("config": [)" + config + "]}]}"));
        service.reset();
        service = std::make_unique<LocalService>(LocalService::Options{
            .file = TestFolder() + "/service.jsonl", .offered = folder, .clock = [this] { return now.load(); }});
        Begin();
        EXPECT_TRUE(SignUp("ana"));
        EXPECT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
        const List<QV_League> running = S::Instance->player->leagues->RunningLeagues();
        return running.empty() ? nullptr : running[0];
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

TEST_F(Competition, ALoserCanTakeRevengeOnce) {
    ASSERT_TRUE(SignUp("ben"));
    Begin();
    ASSERT_TRUE(SignUp("ana"));
    for (int raid = 0; raid < 2; ++raid) Play("ben", QV_Result_Type::Win, 300);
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
    ASSERT_TRUE(Asked(Elsewhere<UpdateProfileScores>{{{"username", "ana"}, "", {{"level", "9"}}}}));
    EXPECT_EQ(Newest()->OppnInfo().profileScores->level, 9) << "the history must have the scores that others read";
    bool isTold = false;
    QV_Sessions::OnChangedEvent.Add(this, [&] { isTold = true; });
    ASSERT_TRUE(Comes(QV_AsyncNotices::OnNoticeEvent, [] { QV_AsyncNotices::Instance->StartPollingNotifications(); }));
    EXPECT_FALSE(isTold) << "a notice must not change what the history already has";
    Play("ana", QV_Result_Type::Win, 310, nullptr, lost);
    EXPECT_TRUE(isTold) << "the list of revenges has changed";
    EXPECT_EQ(lost->state(), State::RevengeTakenAgainst);
    EXPECT_FALSE(S::Instance->player->sessions->sessionList.front()->CanTakeRevenge());

    // The player takes another revenge while he is offline. The service hears of it when the connection is back.
    Ptr<QV_Session> other = S::Instance->player->sessions->sessionList.at(2);
    ASSERT_TRUE(other->CanTakeRevenge());
    QV_User ana;
    ana.userName = "ana";
    Ptr<QV_Session> revenge = QV_Session::Create(ana, other);
    revenge->result = QV_Result_Type::Win;
    SetOnlineForTests(false);
    bool isLost = false;
    KeptCalls::Own().Ask(SendSession::Of(*revenge), {this, [&](auto& answer) { isLost = answer.IsLost(); }});
    ASSERT_TRUE(RunUntil([&] { return isLost; }, 5));
    SetOnlineForTests({});
    EXPECT_TRUE(RunUntil([&] { return KeptCalls::Own().Update(), !other->CanTakeRevenge(); }, 20));
}

// The score between two players includes one-on-one fights, although the player's history leaves them out. It doesn't
// include fights that are only sent for their points, because they may name any opponent.
TEST_F(Competition, WinsAndDefeatsBetweenTwoPlayersAreCounted) {
    ASSERT_TRUE(SignUp("ana"));
    const char* kinds[] = {"SINGLE", "SINGLE", "RIVALS", "", "PVE_EVENT"};
    const QV_Result_Type results[] = {QV_Result_Type::Win, QV_Result_Type::Loss, QV_Result_Type::Win,
                                      QV_Result_Type::Win, QV_Result_Type::Win};
    for (int i = 0; i < 5; ++i) {
        QV_User other;
        other.userName = "Bot_01";
        Ptr<QV_Session> session = QV_Session::Create(other);
        session->result = results[i], session->gameType = kinds[i], session->bTempSession = i != 2;
        ASSERT_TRUE(Asked(SendSession::Of(*session)));
    }
    auto duels = Asked(GetDuels{S::Me(), {{"username", "Bot_01"}}});
    ASSERT_TRUE(duels);
    EXPECT_EQ(std::pair(duels->won, duels->lost), std::pair(2, 1));
    ASSERT_TRUE(Newest());
    EXPECT_EQ(S::Instance->player->sessions->sessionList.size(), 1u);
    EXPECT_TRUE(Newest()->OppnInfo().bIsBot) << "bots must be marked in the list";
}

// All bots except one belong to the player's alliance.
TEST(Raids, MembersOfOneAllianceDoNotRaidEachOther) {
    localservice::State state{""};
    std::int64_t now = 1'800'000'000;
    state.now = [&] { return now; };
    state.events = localservice::EventPlans("");
    localservice::SeedAccounts(state);
    const std::string ana = state.NewAccount("ana", Json::Object({{"username", "ana"}}), false);
    state.store.Put("data/" + ana + "/latest/summary", Json::Object({{"value", "93;091;091;091;091;20091;92;"}}));
    const std::vector<std::string> bots = localservice::Bots(state);
    ASSERT_GT(bots.size(), 1u);
    for (const std::string& number : bots) state.store.Put("member/" + number, number == bots[0] ? "1" : "2");
    state.store.Put("member/" + ana, "2");
    for (int i = 0; i < 80; ++i, now += 9 * 3600) localservice::RaidDefense(state, ana);
    const Json past = state.store.Get("past/" + ana);
    EXPECT_GT(past.Size(), 10u);
    std::set<std::int64_t> hours;
    for (const Json& fight : past.Items()) hours.insert(fight["time"].Long());
    EXPECT_EQ(hours.size(), past.Size())
        << "each raid must have its own time, even if the player only looks twice a day";
    for (const Json& fight : past.Items()) EXPECT_NE(state.store.Get("member/" + fight["oppn"].Text()).Text(), "2");
    std::vector<std::string> lost;  // opponents who have beaten the player; the latest ten must all be different
    for (const Json& fight : past.Items())
        if (fight["result"].Text() == "loss") lost.push_back(fight["oppn"].Text());
    ASSERT_GT(lost.size(), 10u);
    const Json between = localservice::Between(state, ana, lost.back());
    EXPECT_EQ(between["lost"].Int(), std::ranges::count(lost, lost.back())) << "a raid counts like a revenge";
    EXPECT_EQ(std::set<std::string>(lost.end() - 10, lost.end()).size(), 10u);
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

TEST_F(Competition, AnEventRanksThePlayerAndRewardsHimOnce) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVP_EVENT");
    ASSERT_TRUE(league);
    ASSERT_TRUE(
        Comes(QV_AsyncLeagues::OnExistingLeaguesEvent, [&] { QV_AsyncLeagues::Instance->SelectLeague(league); }));
    EXPECT_TRUE(QV_AsyncLeagues::Instance->IsLeagueInExisting(*league));
    Play("Bot_01", QV_Result_Type::Win, 1e6, league);
    Play("Bot_02", QV_Result_Type::Loss, 250, league);
    EXPECT_FALSE(Newest());  // fights for an event aren't added to the history

    std::string board = league->leaderboardConfigs.at(0)->id;
    Ptr<QV_GameScores> shown = *Asked(GetBoardAround::Own(board, 10, 5));
    EXPECT_EQ(shown->you->score, 1'000'250);
    EXPECT_EQ(shown->you->rank, 1);
    EXPECT_EQ(shown->global.at(0)->userName, "ana");
    shown = *Asked(GetBoardAround::Own(board, 3, 5, {{"user.segment.segment_id", "other"}}));
    EXPECT_FALSE(shown->you->DidPlayed()) << "the player isn't in this group";

    List<QV_LeagueRewardData> rewards;
    int handedOver = 0;
    QV_AsyncRewards::OnCanProcessLeagueRewards.Add(this, [&](const List<QV_LeagueRewardData>& found) {
        rewards = found, ++handedOver;
        // As if the game could only give the reward the second time.
        if (handedOver == 2) found.at(0)->bIsRewarded = true;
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

// In some events, each player chooses a side. The leaderboard of the sides doesn't depend on the groups into which the
// service divides the players.
TEST_F(Competition, TheRewardForASideOfAnEventIsFoundEvenIfTheLeagueHasGroups) {
    ASSERT_TRUE(SignUp("ana"));
    auto ofSides = []() -> Ptr<QV_League> {
        for (auto& league : S::Instance->player->leagues->RunningLeagues())
            if (league->leaderboardConfigs.at(0)->IsBasedOn_event_group_id()) return league;
        return nullptr;
    };
    for (int day = 0; day < 40 && !ofSides(); ++day) {
        Later(86400);
        ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    }
    Ptr<QV_League> league = ofSides();
    ASSERT_TRUE(league);
    PlayedSession game(true);
    EventManager events;
    SetOnlineForTests(false);  // without a connection, so the service hears of the chosen side later
    ASSERT_TRUE(events.SelectEvent(events.AddEvent(league), "DUVIZIRUD"));
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 60));
    SetOnlineForTests({});
    ASSERT_TRUE(RunUntil([] { return S::Player()->unsentAttributes.empty(); }, 70));
    Play("Bot_01", QV_Result_Type::Win, 1e6, league);
    league->groupInfo = Make<QV_LeagueGroup>();
    league->groupInfo->id = "another", league->groupInfo->bIsUserBased = true;
    league->groupInfo->userList.push_back(Make<QV_User>());

    List<QV_LeagueRewardData> places;
    QV_AsyncRewards::OnCanProcessLeagueRewards.Add(this, [&](auto& found) { places = found; });
    Later(7 * 86400);
    ASSERT_TRUE(RunUntil([&] { return league->Status() == QV_LeagueStatus::Completed; }, 10));
    QV_AsyncRewards::Instance->CheckForLeagueRewards();
    Later(30);
    ASSERT_TRUE(RunUntil([&] { return !places.empty(); }, 40));
    EXPECT_EQ(places.at(0)->you->rank, 1);
}

TEST_F(Competition, JoiningAnEventIsKeptIfTheProgramEndsTooEarly) {
    ASSERT_TRUE(SignUp("ana"));
    TextMap records;
    for (bool isAgain : {false, true}) {
        ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
        Ptr<QV_League> league = OfMode("PVP_EVENT");
        ASSERT_FALSE(QV_AsyncLeagues::Instance->IsLeagueInExisting(*league));
        PlayedSession game(true);
        EventManager events;
        events.LoadCacheData(records);
        Ptr<EventData> event = events.AddEvent(league);
        if (isAgain) {
            EXPECT_TRUE(event->bIsSelected);
            EXPECT_TRUE(QV_AsyncLeagues::Instance->IsLeagueInExisting(*league));
            break;
        }
        EXPECT_FALSE(event->bIsSelected);
        SetOnlineForTests(false);
        ASSERT_TRUE(events.SelectEvent(event));
        records = events.CachedData;
        Begin();
        ASSERT_TRUE(SignIn("ana"));
    }
}

TEST_F(Competition, AFinishedEventKeepsTheGroupInWhichThePlayerFought) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVP_EVENT");
    PlayedSession game(true);
    EventManager events;
    Ptr<EventData> event = events.AddEvent(league);
    ASSERT_TRUE(event);
    event->groupConfigs = {GroupConfig(Json::Object({{"id", "strong"}}))};  // the player's present group
    game.progress.m_PvPProgressionData->m_EventSpecificDataHandler.Of(*event).m_group = "weak";
    league->bIsGroupingBased = true, league->groupInfo = Make<QV_LeagueGroup>();
    Later(7 * 86400);
    ASSERT_TRUE(RunUntil([&] { return league->Status() == QV_LeagueStatus::Completed; }, 10));
    QV_AsyncLeagues::OnLeagueGroupEvent(league);
    EXPECT_EQ(event->group, "weak");
}

TEST_F(Competition, ThePlayersRecordFollowsTheNewEndOfAPostponedEvent) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVP_EVENT");
    PlayedSession game(true);
    EventSpecificData& kept = game.progress.m_PvPProgressionData->m_EventSpecificDataHandler.Of(EventData(league));
    kept.m_EventEndTimeStamp = league->startTimeStamp;
    EventManager events;
    ASSERT_TRUE(events.AddEvent(league));
    EXPECT_EQ(kept.m_EventEndTimeStamp, league->endTimeStamp);
}

TEST_F(Competition, PointsOfAFightAreSentToALeaderboardOfAllianceMembers) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVE_EVENT");
    ASSERT_TRUE(league);
    league->leaderboardConfigs.resize(1);
    QV_LeaderboardConfig& board = *league->leaderboardConfigs[0];
    board.bIsSessionBased = true, board.extra_param = "user.groups.clan.id";
    PlayedSession game(true);
    EventManager events;
    auto sent = events.SubmitFight(events.AddEvent(league), true);
    EXPECT_EQ(sent->Status(), ScoreSubmission::eScoreStatus::Submission);
}

// The player's level may have risen between the moment when he first saw the event and the moment when he enters it.
TEST_F(Competition, ThePlayersLevelAtTheEntryDecidesWhichMapAnEventHas) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVE_EVENT");
    ASSERT_TRUE(league);
    league->customConfigs = {QV_CustomConfig(*Json::Parse(R"({"mode": "PVE_EVENT", "missionData": "Event_Run",
        "groups": [{"id": "new", "cond": "ps.level;<;5"}, {"id": "old", "cond": "ps.level;>=;5"}],
        "missionDataCollection": [{"group": "new", "missionData": "Event_Giant_Leak"},
                                  {"group": "old", "missionData": "Event_GrandNight_Knots"}]})"))};
    PlayedSession game(true);
    EventManager events;
    Ptr<EventData> event = events.AddEvent(league);
    for (auto [level, map] : {std::pair(1, "Event_Giant_Leak"), std::pair(9, "Event_GrandNight_Knots")}) {
        S::Player()->profileScores->level = level;
        EXPECT_TRUE(level == 1 || events.SelectEvent(event));
        events.LoadPVE_EventEpisodeData(*event);
        ASSERT_TRUE(event->m_episodeData && event->m_PvEMode);
        EXPECT_EQ(event->m_episodeData->m_episodeName, map);
    }
}

TEST_F(Competition, AnEventsMinimumScoreStaysAsItWasWhenThePlayerJoined) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    PlayedSession game(true);
    EventManager events;
    Ptr<EventData> event = events.AddEvent(OfMode("PVP_EVENT"));
    ASSERT_TRUE(event);
    for (int lowest : {100, 500}) {
        event->minScoreConfigs = {
            MinScoresConfig(Json::Object({{"minScoreForLB", lowest}, {"cond", "ps.level;>=;0"}}))};
        ASSERT_TRUE(events.SelectEvent(event));
        EXPECT_EQ(event->MinScoreForLB(), 100);
    }
}

// The game ends an event 30 seconds after its official end. The countdown includes these seconds.
TEST_F(Competition, AnEventsCountdownRunsSteadilyToItsEnd) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    Ptr<QV_League> league = OfMode("PVP_EVENT");
    ASSERT_TRUE(league);
    Later(league->endTimeStamp - now - 5);
    double shown = league->timeRemaining;
    EXPECT_NEAR(shown, 35, 2);
    for (int second = 0; second < 60 && league->Status() == QV_LeagueStatus::Started; ++second) {
        ++now;
        engine::RunFrames(60);
        EXPECT_LT(shown - league->timeRemaining, 1.5) << "at " << shown;
        shown = league->timeRemaining;
    }
    EXPECT_EQ(league->Status(), QV_LeagueStatus::Completed);
    EXPECT_LT(shown, 1);
}

TEST_F(Competition, AFriendHasTheSameRankOnEveryViewOfALeaderboard) {
    ASSERT_TRUE(SignUp("ana"));
    std::string friendly;  // a bot above level 20, with whom the player becomes friends
    for (int i = 0; friendly.empty() && i < 100; ++i) {
        const std::string name = fmt::format("Bot_A{:03}", i);
        if (auto user = Asked(GetProfile::Of(name)); user && (*user)->profileScores->level > 20) friendly = name;
    }
    ASSERT_TRUE(Asked(SendFriendRequests::To(friendly)));
    Later(3600);
    ASSERT_TRUE(Asked(GetNotices{S::Me(), 50}));
    ASSERT_EQ(Asked(GetFriendList{S::Me(), "all", 0, 100})->friends.size(), 1u);
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    const List<QV_League> leagues{OfMode("PVP_EVENT"), OfMode("PVP_SEASONS")};
    for (auto& league : leagues) Play("Bot_01", QV_Result_Type::Win, 250, league);
    Later(86400);
    for (auto& league : leagues) {
        Ptr<QV_GameScores> shown = *Asked(GetBoard::Own(league->leaderboardConfigs.at(0)->id, 100));
        auto his = [&](auto& rows) {
            return std::ranges::find(rows, friendly, [](auto& row) { return row->userName; });
        };
        auto among = his(shown->friends), all = his(shown->global);
        ASSERT_TRUE(among != shown->friends.end() && all != shown->global.end()) << league->name;
        EXPECT_EQ(std::pair((*among)->rank, (*among)->score), std::pair((*all)->rank, (*all)->score)) << league->name;
        EXPECT_EQ((*all)->rank, all - shown->global.begin() + 1) << league->name;
    }
}

TEST_F(Competition, AnEventThatBeginsDuringTheGameIsFound) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncNotices::Instance->StartPollingNotifications(); }));
    std::string before = OfMode("PVE_EVENT")->id;
    Later(7 * 86400);
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncNotices::Instance->PollNotificationsOnce(); }));
    ASSERT_TRUE(RunUntil([&] { return OfMode("PVE_EVENT") && OfMode("PVE_EVENT")->id != before; }, 10));
    EXPECT_EQ(S::Instance->player->leagues->GetLeague(before)->Status(), QV_LeagueStatus::Completed);
}

TEST_F(Competition, EventNamesFollowTheChosenLanguage) {
    Ptr<QV_League> league = Offered(R"({"config_type": "custom", "config_data": [{"mode": "PVE_EVENT"}]},
        {"config_type": "localization", "config_data": [{"German": {"name": "Stahlnacht"}}]})");
    ASSERT_TRUE(league);
    Localization::Merge("Key,English,German\n");
    for (auto [language, name] : {std::pair("German", "Stahlnacht"), std::pair("English", "Night of Steel")}) {
        ASSERT_TRUE(Localization::SetLanguage(language));
        EXPECT_TRUE(RunUntil([&, name = name] { return league->name == name; }, 10)) << league->name;
    }
    Localization::Reload();
}

TEST_F(Competition, AfterAChangeOfAllianceThePlayerCompetesInItsGroup) {
    Ptr<QV_League> league = Offered(R"({"config_type": "custom", "config_data": [{"mode": "ALLIANCE_SEASONS"}]},
        {"config_type": "segmentation", "config_data": [{"groups:clan": {"segment_size": 3}}]})");
    ASSERT_TRUE(league);
    ASSERT_TRUE(QV_AsyncLeagues::Instance->SelectLeague(league));
    for (const char* name : {"Owls", "Moles"}) {
        ASSERT_TRUE(Asked(CreateClan::Own({{"name", name}, {"tag", "HOME"}, {"membership", "open"}})));
        auto isItsOwn = [&] {
            return league->groupInfo && std::ranges::count(league->groupInfo->clanList, name, &QV_Clan::name) == 1;
        };
        EXPECT_TRUE(RunUntil(isItsOwn, 10)) << name;
        ASSERT_TRUE(Asked(LeaveClan{ClanCall::Own()}));
    }
}

TEST_F(Competition, BotsWorkOnTheGoalsOfTheWeek) {
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncLeagues::OnLeaguesEvent, [] { QV_AsyncLeagues::Instance->Refresh(); }));
    const List<QV_League> running = S::Instance->player->leagues->RunningLeagues();
    auto week = std::ranges::find(running, "This Week", [](auto& league) { return league->name; });
    ASSERT_TRUE(week != running.end());
    Later(86400);
    EXPECT_GT((*Asked(GetBoard::Own((*week)->leaderboardConfigs.at(0)->id, 50)))->global.size(), 10u);
}

TEST_F(Competition, AClearedLeaderboardStartsAtTheNewScore) {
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
