#include "Asked.h"
#include "Line.h"
#include "OnlineFixture.h"
#include "config/TestService.h"
#include "config/inbox/PluginsCloudPref.h"
#include "core/GameClock.h"
#include "online/backend/OBException.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/QV_TestProfile.h"
#include "online/clan/ClanCalls.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/ItemCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Leagues.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/SavedDataCalls.h"
#include "online/records/ScoreCalls.h"
#include "online/records/WalletCalls.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncLeagues.h"
#include "online/service/QV_AsyncNotices.h"
#include "online/service/QV_AsyncSavedData.h"
#include "online/service/QV_AsyncSearch.h"
#include "platform/internet/QVAsyncTimer.h"
#include "platform/prefs/QVPlayerPref.h"
#include "player/items/PlayerWallet.h"
#include "screens/social/FriendCard.h"

TEST_F(OnlineService, TheServiceSetsTheGamesClockWhichThenKeepsRunning) {
    EXPECT_EQ(GameClock::Seconds(), now);
    engine::RunFrames(60 * 60);
    EXPECT_NEAR(double(GameClock::Seconds()), double(now + 60), 1);
    EXPECT_EQ(QVAsyncTimer::FormattedTime(3661), "1h 1m 1s");
    EXPECT_EQ(QVAsyncTimer::FormattedTime(7), "7s");
    EXPECT_EQ(QVAsyncTimer::ToldTime(28779), "8h");
    EXPECT_EQ(QVAsyncTimer::ToldTime(2 * 86400 + 3661), "2d 1h");
    now += 5000;
    EXPECT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    EXPECT_EQ(GameClock::Seconds(), now);
    now += 86400;  // the service's clock jumps by a day
    EXPECT_TRUE(Comes(S::OnCurrentTimeSuccessEvent, [] { S::Instance->GetCurrentTime(); }));
    EXPECT_EQ(GameClock::Seconds(), now);
    S::Instance->Logout();
    EXPECT_NEAR(double(GameClock::Seconds()), double(DateTime::Now().UnixSeconds()), 2);
}

TEST_F(OnlineService, EveryAnswerOfTheServiceCorrectsTheClock) {
    for (int wrong : {-300, -4, 300, 8 * 3600}) {  // by how many seconds the service's clock jumps
        now += wrong;
        Asked(SearchClans::Where({{"membership", "open"}}));
        EXPECT_NEAR(double(GameClock::Seconds()), double(now), 3) << wrong;
        EXPECT_GE(GameClock::Seconds(), now) << "the clock must not run behind the last answer";
    }
}

TEST_F(OnlineService, AnAnswerFromBeforeTheMachineSleptDoesNotSetTheClockBack) {
    const double beforeIt = Time::Unscaled();
    engine::RunFrames(1);
    GameClock::SetServer(now + 8 * 3600);
    GameClock::SetServer(now, beforeIt);
    EXPECT_GE(GameClock::Seconds(), now + 8 * 3600);
}

TEST_F(OnlineService, ASecondDeviceHasAllDataOfTheAccount) {
    auto data = Make<QV_GameData>();
    data->SetAttribute("belt", "gold");
    ASSERT_TRUE(
        SignUp("ana", {.details = {{"firstName", "Ana"}, {"country", "KR"}}, .gameData = data, .roles = {"Normal"}}));
    AskService(CreditWallet{S::Me(), {{"currency_1", 20'000'001}}});
    SendProfileScores({{"x5", "++7"}});
    S::Instance->player->existingEventsData["E1"] = "half way";
    QV_AsyncLeagues::Instance->UpdateExistingEventsData();
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [] {
        QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", "progress"}});
    }));
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));

    Begin();
    EXPECT_FALSE(S::IsLoginCreated());
    ASSERT_TRUE(SignIn("ana"));
    const QV_Player& player = *S::Instance->player;
    EXPECT_TRUE(S::IsInitialized());
    EXPECT_EQ(player.firstName, "Ana");
    EXPECT_EQ(player.gameData->attribs["belt"], "gold");
    EXPECT_EQ(player.wallet->GetValue("currency_1"), 20'000'001);
    EXPECT_EQ(player.profileScores->x5, 7);
    EXPECT_EQ(*player.existingEventsData.Find("E1"), "half way");
    EXPECT_EQ(QV_AsyncSavedData::Instance->SavedData().at("JsonSave"), "progress");
}

TEST_F(OnlineService, ANewAccountIsSignedInByItsUserName) {
    S::NewProfile profile{.details = {{"FB_PicUrl", "of one account"}, {"GP_PicUrl", "of another"}}};
    ASSERT_TRUE(Comes(S::OnLoginSuccessEvent, [&] { S::Instance->CreateLogin("ana", QV_Login_Type::Guest, profile); }));
    EXPECT_EQ(S::loginType, QV_Login_Type::UserName);
    EXPECT_EQ(S::Me().mode, "username");
    EXPECT_EQ(S::Me().id, "ana");
    EXPECT_EQ(S::Player()->picUrl, "of one account");
}

TEST_F(OnlineService, APlayersProfileHasHisCountry) {
    QVPlayerPref::SetString("QV_PLUGINS_COUNTRY_CODE", "DE");
    ASSERT_TRUE(SignUp("ana"));
    QVPlayerPref::SetString("QV_PLUGINS_COUNTRY_CODE", "");
    EXPECT_EQ((*Asked(GetProfile::Of("ana")))->country, "DE");
    EXPECT_EQ(S::Player()->profileScores->country, "DE") << "the events are chosen by this country";
    EXPECT_EQ(S::Player()->profileScores->loggedInOn, NumberText(S::Player()->loggedInOn));
}

TEST_F(OnlineService, AGiftCollectedOnOneDeviceIsCollectedOnAll) {
    auto save = [](const std::string& progress) {
        return Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [&] {
            QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", progress}});
        });
    };
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(save("one"));
    PluginsCloudPref::SetStringInCloud("17_isCollected", "yes");
    ASSERT_TRUE(save("two"));

    Begin();
    PluginsCloudPref::DeleteAll();
    ASSERT_EQ(PluginsCloudPref::GetStringFromCloud("17_isCollected"), "");
    ASSERT_TRUE(SignIn("ana"));
    EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("17_isCollected"), "yes");

    // On the first device, the player collects another gift. Then he returns to this one.
    ASSERT_TRUE(Asked(UpdateSavedData{S::Me(), TextMap{{"QVPlugin", R"({"18_isCollected":"yes"})"}}}));
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent,
                      [] { QV_AsyncSavedData::Instance->GetUserSavedData(); }));
    EXPECT_EQ(PluginsCloudPref::GetStringFromCloud("18_isCollected"), "yes");
}

TEST_F(OnlineService, NoDeviceOverwritesNewerProgress) {
    ASSERT_TRUE(SignUp("ana"));
    auto save = [&](const char* value, auto& outcome) {
        return Comes(outcome, [&] { QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", value}}); });
    };
    ASSERT_TRUE(save("first", QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent));
    // Another device saves, and this one doesn't hear of it.
    HttpRequest other = HttpRequest::PostForm(service->BackendUrl() + "/10001/storage/username/ana/latest",
                                              {{"secret_key", QV_ServerLayer::SecretKey},
                                               {"states", "[{\"key\":\"JsonSave\",\"value\":\"second\"}]"},
                                               {"checksum", "18de1947b9c5681f50a631c133388106f068d011"}});
    bool sent = false;
    Http::Send(other, {this, [&](const HttpReply& reply) { sent = reply.body.find("\"ok\"") != std::string::npos; }});
    ASSERT_TRUE(RunUntil([&] { return sent; }, 5)) << "the other device's save was refused";

    bool shown = false;
    QV_AsyncSavedData::OnGetUserSavedDataSuccessEvent.Add(
        this, [&](const TextMap& data) { shown = data.at("JsonSave") == "second"; });
    ASSERT_TRUE(save("third", QV_AsyncSavedData::OnUpdatePlayerSavedDataFailureEvent));
    ASSERT_TRUE(RunUntil([&] { return shown; }, 5));  // the game must have the newer data of the other device
    ASSERT_TRUE(save("fourth", QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent));
}

TEST_F(OnlineService, ADeviceDoesNotSaveBeforeItHasLoadedTheSave) {
    auto save = [](const char* value) { QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"JsonSave", value}}); };
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [&] { save("newer"); }));

    Begin();
    S::OnLoginSuccessEvent.Add(this, [&](Ptr<QV_Player>) { save("older"); });
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataFailureEvent,
                      [] { S::Instance->Login("ana", QV_Login_Type::UserName); }));
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
    EXPECT_EQ(QV_AsyncSavedData::Instance->SavedData().at("JsonSave"), "newer");
}

TEST_F(OnlineService, SavesAreSentOneAfterTheOtherWithTheNewestLast) {
    ASSERT_TRUE(SignUp("ana"));
    for (const char* value : {"1", "2", "3"})
        QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"a", value}, {std::string("only in ") + value, "x"}});
    EXPECT_TRUE(QV_AsyncSavedData::Instance->IsSaveDataBusy());
    ASSERT_TRUE(RunUntil([] { return !QV_AsyncSavedData::Instance->IsSaveDataBusy(); }, 5));
    EXPECT_EQ(QV_AsyncSavedData::Instance->SavedData().at("a"), "3");
    EXPECT_TRUE(QV_AsyncSavedData::Instance->SavedData().contains("only in 2"));
}

TEST_F(OnlineService, ChangesThatWaitedForARefusedSaveAreSentWithTheNextOne) {
    ASSERT_TRUE(SignUp("ana"));
    auto save = [](const TextMap& texts) { QV_AsyncSavedData::Instance->UpdatePlayerSavedData(texts); };
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [&] { save({{"a", "here"}}); }));
    const std::int64_t known = QV_AsyncSavedData::Instance->SavedRevision();
    ASSERT_TRUE(Asked(UpdateSavedData{S::Me(), TextMap{{"a", "elsewhere"}}, known}));
    save({{"a", "refused"}});
    save({{"a", "waits"}, {"left", "77"}});
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [&] { save({{"b", "next"}}); }));
    const TextMap kept = Asked(GetSavedData{S::Me()})->Texts();
    EXPECT_EQ(kept.at("a"), "elsewhere");
    EXPECT_TRUE(kept.contains("left"));
}

TEST_F(OnlineService, AFailedSaveIsSentWithTheNextOne) {
    ASSERT_TRUE(SignUp("ana"));
    SetOnlineForTests(false);
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"a", "1"}});
    engine::RunFrames(10);
    SetOnlineForTests(true);
    ASSERT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [] {
        QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"b", "2"}});
    }));
    Begin();
    ASSERT_TRUE(SignIn("ana"));
    EXPECT_EQ(QV_AsyncSavedData::Instance->SavedData().at("a") + QV_AsyncSavedData::Instance->SavedData().at("b"),
              "12");
}

TEST_F(OnlineService, PointsWonOfflineArriveOnce) {
    ASSERT_TRUE(Asked(CreateProfile{{"username", "ben"}, {}}));
    ASSERT_TRUE(SignUp("ana"));
    SetOnlineForTests(false);
    KeptCalls::Own().Ask(SendChallenge{{S::Me(), {{"username", "ben"}}, 700}});
    engine::RunFrames(60);
    const std::string saved = KeptCalls::Own().Pack();
    EXPECT_EQ(KeptCalls::Own().Waiting<SendChallenge>().size(), 1u);
    SetOnlineForTests({});
    ASSERT_TRUE(Asked(UpdateUserName("bela")));  // the player changes his name before the points are sent
    for (int run : {1, 2}) {                     // in the second run, an old save still contains the points
        SCOPED_TRACE(run);
        KeptCalls::Own().Load(saved);
        KeptCalls::Own().Update();
        EXPECT_TRUE(RunUntil([] { return KeptCalls::Own().Waiting<SendChallenge>().empty(); }, 10));
        auto challenges = Asked(GetChallenges{S::Me()});
        ASSERT_TRUE(challenges);
        ASSERT_EQ(challenges->sessions.size(), 1u);
        EXPECT_EQ(challenges->sessions[0]->own, 700);
    }
}

TEST_F(OnlineService, LostChangesOfTheProfileAreSentAgain) {
    ASSERT_TRUE(SignUp("ana"));
    SetOnlineForTests(false);
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"extras", "news"}})).IsLost());
    SetOnlineForTests(true);
    EXPECT_TRUE(RunUntil([] { return S::Player()->unsentAttributes.empty(); }, 90));
    EXPECT_EQ((*Asked(GetProfile::Own()))->extras, "news");
}

TEST_F(OnlineService, ARefusedNameDoesNotBlockOtherChangesOfTheProfile) {
    ASSERT_TRUE(Asked(CreateProfile{{"username", "ben"}, {}}));
    ASSERT_TRUE(SignUp("ana"));
    SetOnlineForTests(false);
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"extras", "news"}})).IsLost());
    SetOnlineForTests(true);
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"display_name", "FirstName"}, {"firstName", "ben"}})).IsRefused());
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"lastName", "Smith"}})));
    EXPECT_EQ((*Asked(GetProfile::Own()))->extras, "news");

    SetOnlineForTests(false);
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"lastName", "Miller"}})).IsLost());
    SetOnlineForTests(true);
    EXPECT_TRUE(Asked(UpdateUserName("ben")).IsRefused());
    EXPECT_TRUE(Asked(UpdateProfile::Own({})));
    EXPECT_EQ((*Asked(GetProfile::Own()))->lastName, "Miller");
}

TEST_F(OnlineService, OnlyAFreeNameCanBeTaken) {
    ASSERT_TRUE(SignUp("ben"));
    S::Instance->Logout();
    engine::RunFrames(10);
    ASSERT_TRUE(SignUp("ana"));
    for (const char* taken : {"ben", "rusty nail" /*a bot*/})
        EXPECT_EQ(Asked(UpdateUserName(taken)).Error().err_str, "E_PROFILE_EXISTS") << taken;
    EXPECT_TRUE(Asked(CreateProfile{{"username", "Rusty Nail"}, {}}).IsRefused());
    EXPECT_EQ(S::Instance->player->userName, "ana");
    ASSERT_TRUE(Asked(UpdateUserName("Ana_the_Great")));
    EXPECT_EQ(S::userName, "Ana_the_Great");
    EXPECT_EQ(Settings::GetText("QV_AM_userName"), "Ana_the_Great");
    ASSERT_TRUE(Asked(GetProfile::Of("ana")));  // other players may still use the old name
    ASSERT_TRUE(Asked(GetWallet{S::Me()}));

    S::Instance->Logout();  // the player's other device only knows the old name
    ASSERT_TRUE(Comes(S::OnLoginSuccessEvent, [] { S::Instance->Login("ana", QV_Login_Type::UserName); }));
    EXPECT_EQ(S::userName, "Ana_the_Great");
    EXPECT_TRUE(Asked(GetWallet{S::Me()}));
}

TEST_F(OnlineService, ANewNameFromAnotherDeviceIsTakenOver) {
    ASSERT_TRUE(SignUp("ana"));
    std::string heard;
    S::OnUpdateUserNameSuccessEvent.Add(this, [&](auto& now, auto& before, bool) { heard = before + " " + now; });
    ASSERT_TRUE(
        Asked(UpdateProfile{{"username", "ANA" /*this machine doesn't know this spelling*/}, {{"username", "Bela"}}}));
    EXPECT_EQ(S::userName, "ana");
    EXPECT_TRUE(Asked(UpdateProfile::Own({{"extras", "news"}})).IsLost()) << "the change wasn't refused";
    EXPECT_EQ(heard, "ana Bela");
    EXPECT_TRUE(Asked(GetWallet{S::Me()}));
    EXPECT_TRUE(RunUntil([] { return S::Player()->unsentAttributes.empty(); }, 90));
    EXPECT_EQ((*Asked(GetProfile::Own()))->extras, "news");
}

TEST_F(OnlineService, AnswersAfterSigningOutAreDropped) {
    ASSERT_TRUE(SignUp("ana"));
    AskService(GetProfile::Of("Bot_03"));
    int refused = 0, lost = 0;
    AskService(GetProfile::Of("Unknown"),
               {this, [&](auto& user) { refused += user.IsRefused(), lost += user.IsLost(); }});
    S::Instance->Logout();
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
    EXPECT_EQ(std::pair(refused, lost), std::pair(0, 1)) << "a dropped answer must not count as refused";
    EXPECT_FALSE(S::Instance->player);
    EXPECT_EQ(Settings::GetText("QV_AM_userName"), "");
}

TEST_F(OnlineService, SigningOutStopsTheRequestsForEvents) {
    ASSERT_TRUE(SignUp("ana"));
    QV_AsyncLeagues::Instance->Refresh();
    S::Instance->Logout();  // while the first list of events is still being fetched
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
    engine::RunFrames(10);
    EXPECT_FALSE(QV_AsyncLeagues::Instance->IsRoutineRunning("lists"));
}

TEST_F(OnlineService, ABackgroundRequestDoesNotHideThatAnotherIsStillRunning) {
    ASSERT_TRUE(SignUp("ana"));
    AskService(GetWallet{S::Me()});
    SetOnlineForTests(false);
    S::Instance->GetCurrentTime();
    EXPECT_TRUE(S::IsBusy());
}

TEST_F(OnlineService, WithoutAConnectionEveryCallerGetsAnError) {
    ASSERT_TRUE(SignUp("ana"));
    using Trouble = AsyncErrorHandler::AsyncErrorTypes;
    std::vector<Trouble> told;
    AsyncErrorHandler::OnAsyncNetworkErrorEvent.Add(this, [&](Trouble kind, auto&) { told.push_back(kind); });
    std::string address = OBManager::BaseURL();
    TestService hotel;  // like a hotel's network, which answers everything with its login page
    hotel.Answer("/" + OBManager::instance->app_id + "/wallet/username/ana", "<html>Welcome</html>");
    for (const std::string& other : {std::string("http://127.0.0.1:1"), hotel.Address()}) {
        OBManager::SetBaseUrl(OBManager::instance->env, other);
        EXPECT_TRUE(Asked(GetWallet{S::Me()}).IsLost());
    }
    OBManager::SetBaseUrl(OBManager::instance->env, address);
    SetOnlineForTests(false);
    EXPECT_TRUE(Asked(GetWallet{S::Me()}).IsLost());
    EXPECT_EQ(told, (std::vector{Trouble::serverError, Trouble::serverError, Trouble::Offline}));
    EXPECT_FALSE(S::IsBusy());
    QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"a", "1"}});
    SetOnlineForTests(true);
    EXPECT_TRUE(Comes(QV_AsyncSavedData::OnUpdatePlayerSavedDataSuccessEvent, [] {
        QV_AsyncSavedData::Instance->UpdatePlayerSavedData({{"a", "2"}});
    }));
}

// The service delivers each notice once, and again only if the same request is repeated.
TEST_F(OnlineService, NoticesWithALostAnswerAreReadWithTheNextRequest) {
    ASSERT_TRUE(SignUp("ben"));
    Begin();
    ASSERT_TRUE(SignUp("ana"));
    ASSERT_TRUE(Asked(Elsewhere<SendFriendRequests>{{{"username", "ben"}, {{"username", "ana"}}}}));
    const std::string address = OBManager::BaseURL();
    std::atomic<bool> isBroken = true;
    std::atomic<int> lost = 0;
    Line line(address, [&](const HttpRequest& asked, httplib::Response& reply) {
        if (isBroken && asked.url.find("/notifications/") != asked.url.npos)
            reply.set_content("{", "application/json"), ++lost;
    });
    int told = 0;
    QV_AsyncNotices::OnNoticeEvent.Add(
        this, [&](auto& notice) { told += notice.type == OBMsgType::MSG_TYPE_FRIEND_REQUEST; });
    OBManager::instance->connectionSettings = {1, 13};
    OBManager::SetBaseUrl(OBManager::instance->env, line.Address());
    QV_AsyncNotices::Instance->StartPollingNotifications();
    ASSERT_TRUE(RunUntil([&] { return lost == 1; }, 60));
    engine::RunFrames(60);
    isBroken = false;
    for (int i = 0; i < 2; ++i) {
        QV_AsyncNotices::Instance->PollNotificationsOnce();
        EXPECT_TRUE(RunUntil([&] { return told == 1; }, 60));
        engine::RunFrames(60);
    }
    EXPECT_EQ(told, 1);
    OBManager::SetBaseUrl(OBManager::instance->env, address);
}

TEST_F(OnlineService, AnAnswerReachesItsCallerOnceAndNeverAnotherPlayer) {
    struct Asker : engine::Tracked {
        ~Asker() { ExpireMark(); }
        void Ask() {
            AskService(CreditWallet{S::Me(), {{"currency_1", 5}}},
                       {this, [this](auto& now) { ++heard, isLost = now.IsLost(); }});
        }
        int heard = 0;
        bool isLost = false;
    } stays;
    auto settle = [] { EXPECT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5)); };
    ASSERT_TRUE(SignUp("ana"));
    Asker().Ask();
    stays.Ask(), settle();
    EXPECT_EQ(stays.heard, 1);
    EXPECT_EQ(S::Player()->wallet->GetValue("currency_1"), 10) << "the wallet must follow even if the caller is gone";

    SetOnlineForTests(false);
    stays.Ask();
    EXPECT_EQ(stays.heard, 1) << "the answer must not come before the call has returned";
    engine::Frame();
    EXPECT_EQ(stays.heard, 2);
    EXPECT_TRUE(std::exchange(stays.isLost, false));

    SetOnlineForTests(true);
    stays.Ask();
    S::Instance->Logout();
    ASSERT_TRUE(SignUp("ben"));
    EXPECT_EQ(stays.heard, 3);
    EXPECT_TRUE(stays.isLost);
    EXPECT_EQ(S::Player()->wallet->GetValue("currency_1"), 0);
}

TEST_F(OnlineService, AStoppedRoutineGetsNoAnswer) {
    struct Waits : engine::Component {
        Routine Look() {
            Asking wallet(GetWallet{S::Me()});
            co_await wallet;
            if (*wallet) ++seen;
        }
        int seen = 0;
    };
    ASSERT_TRUE(SignUp("ana"));
    auto* waits = SceneObject::New("waits")->Add<Waits>();
    waits->StartRoutine("look", waits->Look());
    waits->StopRoutine("look");
    waits->StartRoutine("look", waits->Look());
    ASSERT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
    EXPECT_EQ(waits->seen, 1);
}

TEST_F(OnlineService, PlayersAreFoundByTheirDisplayNameOrUserName) {
    ASSERT_TRUE(SignUp("ana"));
    auto find = [&](const char* name) {
        std::optional<std::string> first;
        QV_AsyncSearch::Instance->SearchUsers(
            name, {this, [&](auto& users) {
                       first = !users ? "no answer" : users->empty() ? "nobody" : users->front()->userName;
                   }});
        EXPECT_TRUE(RunUntil([&] { return first.has_value(); }, 10));
        return first.value_or("");
    };
    QV_ServerLayer::QV_GameName = "GAME";
    EXPECT_EQ(find("Rusty Nail"), "Bot_00");  // the bot's first name, which players see
    EXPECT_EQ(find("Bot_03"), "Bot_03");
    EXPECT_EQ(find("xyzzy"), "nobody");
    SetOnlineForTests(false);
    EXPECT_EQ(find("Bot_03"), "no answer");
}

// A friend has requested an item, and then the friendship ends.
TEST_F(OnlineService, ItemRequestsOfFormerFriendsAreHidden) {
    ASSERT_TRUE(SignUp("ana"));
    const UserId zoe{"username", "Zoe"}, ana = S::Me();
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(SendFriendRequests{ana, {zoe}}));
    Elsewhere<SendFriendRequests> answer;
    answer.user = zoe, answer.friends = {ana};
    ASSERT_TRUE(Asked(answer));
    Elsewhere<SendGiftRequests> wish;
    wish.user = zoe, wish.items = {{.item = {(*Asked(GetCatalogue{}))[0].id, 2, ""}}};
    wish.expiry = 3600, wish.request_from = "friends";
    ASSERT_TRUE(Asked(wish));
    ASSERT_TRUE(Asked(GetFriendList{ana}) && Asked(GetPendingGiftRequests{ana}));
    EXPECT_EQ(FriendCard::Waiting(), 1);
    ASSERT_TRUE(Asked(Unfriend::From("Zoe")));
    ASSERT_TRUE(RunUntil([] { return !QV_Friends::Own().IsFriend("Zoe"); }, 10));
    EXPECT_EQ(FriendCard::Waiting(), 0);
}

TEST_F(OnlineService, AFriendRequestAnsweredOnAnotherDeviceDisappears) {
    ASSERT_TRUE(SignUp("ana"));
    const UserId zoe{"username", "Zoe"}, ana = S::Me();
    Elsewhere<SendFriendRequests> asks;
    asks.user = zoe, asks.friends = {ana};
    ASSERT_TRUE(Asked(CreateProfile{zoe, {}}) && Asked(asks) && Asked(GetPendingFriendRequests{ana}));
    ASSERT_EQ(FriendCard::Waiting(), 1);
    const auto answer = ReplyFriendRequest::Own(*QV_FriendRequests::Own().Find("Zoe"), false);
    ASSERT_TRUE(Asked(Elsewhere<ReplyFriendRequest>{answer}));
    EXPECT_EQ(FriendCard::Waiting(), 1) << "this device doesn't know it yet";
    EXPECT_TRUE(Asked(answer).IsRefused());
    EXPECT_TRUE(RunUntil([] { return FriendCard::Waiting() == 0; }, 10));
}

TEST(OnlineNames, AreChosenByTheGamesRuleForDisplayNames) {
    using D = QV_ServerLayer::DisplayName;
    struct Case {
        D rule;
        const char *user, *first, *last, *shown;
    };
    for (Case c : {Case{D::Default, "12345", "", "", "12345"}, Case{D::Default, "12345", "Ana", "K", "Ana"},
                   Case{D::Default, "ana1", "Ana", "K", "ana1"}, Case{D::FirstName, "ana1", "", "K", "ana1"},
                   Case{D::FirstName_LastName, "ana1", "Ana", "K", "Ana K"}})
        EXPECT_EQ(S::GetName(c.rule, c.user, c.first, c.last, ""), c.shown);
    std::string guest = S::GetUniqueID();
    EXPECT_EQ(guest.size(), 36u);
}

TEST(OnlineNames, KeepOnlyCharactersThatTheFieldAllows) {
    using Type = RegexPatternType;
    struct Case {
        Type type;
        const char *typed, *kept;
    };
    for (Case c : {Case{Type::None, "a b!", "a b!"}, Case{Type::pattern_alphabet_numbers, "Ab_1 !é", "Ab1"},
                   Case{Type::patter_numbers, "1a٣2", "12"},
                   Case{Type::pattern_alphabet_numbers_some_specials, "Ab_1 !-", "Ab_1"},
                   Case{Type::pattern_alphabet_numbers_spaces, "Ab_1 !", "Ab1 !"},
                   Case{Type::pattern_alphabet_numbers_some_specials_only_for_chat, "a&b'c-d 8:30", "a&b'c-d 8:30"},
                   Case{Type::pattern_allow_most, "@_~Я \u00a0#/\\漢😀", "@_~Я"},
                   Case{Type::pattern_multi_language, "é_漢٣ Ⅷ½\u0301😀", "é_漢٣"},
                   Case{Type::pattern_multi_language_and_spaces, "é_ (漢)!", "é_ (漢)"}}) {
        EXPECT_EQ(RegexCheck::ValidateInput(c.typed, c.type), c.kept);
        EXPECT_TRUE(RegexCheck::IsInputValidForPattern(c.kept, c.type) || c.type == Type::None);
    }
    AsyncLoginSettings login;
    for (const char* good : {"ana", "12345678901234567890", "bot", "my_bot_"}) EXPECT_TRUE(login.IsValidUserName(good));
    for (const char* bad : {"", "an", "123456789012345678901", "BOT_1", "😀"}) EXPECT_FALSE(login.IsValidUserName(bad));
}

TEST(Texts, LoseBadWordsAndWebAddresses) {
    struct Case {
        const char *written, *read;
    };
    for (const Case& c :
         {Case{"Join www.Cheatgold.com/now or ask", "Join ********************* or ask"},
          Case{"gold.net, friends", "********* friends"}, Case{"What a sh1t fight", "What a **** fight"},
          Case{"Good fight.Come again", "Good fight.Come again"},
          Case{"Wait ... .com is no place", "Wait ... .com is no place"},
          Case{"Größe 4.5 gewinnt.", "Größe 4.5 gewinnt."}}) {
        EXPECT_EQ(RegexCheck::HideBadWords(c.written), c.read);
        EXPECT_EQ(RegexCheck::HasBadWord(c.written), std::string(c.written) != c.read);
    }
}

TEST(TestProfile, IsReadFromOneValuePerLine) {
    QV_TestProfile profile = QV_TestProfile::Read(" ana \n\nphone\n\n7\n1.2\nmore");
    EXPECT_EQ(profile.Username + "|" + profile.Platform + "|" + profile.SaveVersion + "|" + profile.GameID,
              "ana|phone|latest|7");
}

TEST_F(OnlineService, TheServiceGetsEachNewBalanceOfThePlayersWallet) {
    PlayerWallet wallet;
    wallet.Initialize();
    ASSERT_TRUE(SignUp("ana"));
    auto settled = [&] {
        EXPECT_TRUE(RunUntil([] { return !S::IsBusy(); }, 5));
        EXPECT_TRUE(Asked(GetWallet{S::Me()}));
        const QV_Wallet& copy = *S::Instance->player->wallet;
        EXPECT_EQ(copy.GetValue("currency_1"), wallet.Gold());
        EXPECT_EQ(copy.GetValue("currency_2"), wallet.Cash());
    };
    settled();  // on the service, a new account has the same money as a new player in the game
    wallet.m_Currencies[eCurrency::Gold] -= 3;
    wallet.m_Currencies[eCurrency::Cash] += 5'000'000'000;
    wallet.UpdateGameCurrenciesToServerWallet();
    engine::RunFrames(30);
    settled();
}
