#include <sys/resource.h>

#include <csignal>

#include "Asked.h"
#include "BackendFixture.h"
#include "Line.h"
#include "config/TestService.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/BaseRequest.h"
#include "online/backend/OBNotificationMessage.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/TimerCalls.h"
#include "online/clan/ClanCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/records/LeagueCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Session.h"
#include "online/records/SavedDataKeys.h"
#include "online/records/ScoreCalls.h"
#include "online/records/SearchCalls.h"
#include "online/records/WalletCalls.h"
#include "platform/internet/Online.h"
#include "platform/manager/PlayerKey.h"

class Backend : public BackendFixture {};

TEST_F(Backend, AProfileComesBackAsItWasSent) {
    // As long as a guest's name, and with all signs that it can have.
    std::string name = "a+b<:()[]{}>._0123456789abcdef012345";
    auto ana = NewUser(name, {{"first_name", "J\xC3\xBCrgen & Co + 100%"}, {"empty", ""}});
    ASSERT_TRUE(Asked(LoginProfile{ana}));
    auto profile = Asked(GetProfile{ana});
    EXPECT_EQ((*profile)->firstName, "J\xC3\xBCrgen & Co + 100%");
    EXPECT_EQ((*profile)->userName, name);
    EXPECT_FALSE((*profile)->bIsBot);
    auto again = Asked(CreateProfile{{"username", ToUpper(name)}});
    EXPECT_EQ(again.Error().err_str, "E_PROFILE_EXISTS");
}

TEST_F(Backend, ARenamedAccountKeepsWhatItOwns) {
    auto ana = NewUser("ana");
    AskService(CreditWallet{{"username", "ana"}, {{"currency_1", 16'777'217}}});
    ASSERT_TRUE(Asked(UpdateSavedData{ana, TextMap{{"JsonSave", "progress"}}}));
    ASSERT_TRUE(Asked(UpdateProfile{ana, {{"username", "Ana_II"}}}));

    EXPECT_TRUE(Asked(LoginProfile{ana})) << "with the old name, on a machine that doesn't know the new one";
    auto profile = Asked(GetProfile::Of("Ana_II"));
    EXPECT_EQ((*profile)->wallet->GetValue("currency_1"), 16'777'217);  // 2^24 + 1, which a `float` would round
    EXPECT_EQ(Asked(GetSavedData{{"username", "Ana_II"}})->Texts().at("JsonSave"), "progress");
}

TEST_F(Backend, IncompleteDataIsRefusedAndCompleteDataSurvivesARestart) {
    auto ana = NewUser("ana");
    EXPECT_TRUE(Asked(GetSavedData{ana})->states.empty());

    std::string large(1 << 20, 'x'), odd = "\"\\/\t\x7f \xC3\xA4\xF0\x9F\xA4\x96";
    UpdateSavedData call{ana, TextMap{{"large", large}, {"odd", odd}}};
    ASSERT_TRUE(Asked(call));
    call.data.states.pop_back();
    EXPECT_EQ(Asked(call).Error().err_str, "E_STORAGE_CHECKSUM");
    StartService();  // the service ends and starts again
    Point(service->BackendUrl());
    TextMap saved = Asked(GetSavedData{ana, {"odd", "large", "unknown"}})->Texts();
    ASSERT_EQ(saved.size(), 2u);
    EXPECT_EQ(saved.at("odd"), odd);
    EXPECT_TRUE(saved.at("large") == large);
    EXPECT_EQ(Asked(ListSavedDataKeys{ana})->keys, (std::vector<std::string>{"large", "odd"}));
}

TEST_F(Backend, AChangeThatDoesNotFitOnTheDiskCanBeRetried) {
    const CreditWallet call{NewUser("ana"), {{"currency_1", 1}}};
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    ASSERT_EQ(getrlimit(RLIMIT_FSIZE, &usual), 0);
    const rlimit full{Files::Read(TestFolder() + "/service.jsonl")->size(), usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_TRUE(Asked(call, "1").IsLost());
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(Asked(call, "1")->GetValue("currency_1"), 1) << "the call must succeed when there is room again";
}

TEST_F(Backend, ScoresCanBeSetOrChangedByAnAmount) {
    auto ana = NewUser("ana");
    struct Case {
        const char *text, *league;
        double expected;
    };
    for (Case c : {Case{"10", "", 10}, Case{"+5", "", 15}, Case{"-0.5", "", 14.5}, Case{"1.2E+07", "7", 1.2e7}}) {
        auto now = Asked(UpdateProfileScores{ana, c.league, {{"x1", c.text}}});
        ASSERT_TRUE(now);
        EXPECT_EQ(now->profile_scores->at("x1"), c.expected);
    }
    EXPECT_TRUE(Asked(UpdateProfileScores{ana, "", {{"x2", "3"}, {"x1", "many"}}}).IsRefused());
    EXPECT_FALSE(Asked(UpdateProfileScores{ana, "", {{"x3", "3"}}})->profile_scores->contains("x2"));
}

TEST_F(Backend, SearchComparesNumbersAsNumbers) {
    NewUser("ana", {{"device_id", "d1"}, {"size", "9"}}), NewUser("ben", {{"device_id", "d1"}, {"size", "10"}});
    auto search = [&](Repeated conditions) {
        std::vector<std::string> names;
        auto found = Asked(SearchProfiles{.query = conditions});
        for (auto& user : found->profiles) names.push_back(user->userName);
        return names;
    };
    using Names = std::vector<std::string>;
    EXPECT_EQ(search({"device_id=d1"}), (Names{"ana", "ben"}));
    EXPECT_EQ(search({"device_id=D1", "size>=10"}), Names{"ben"});
    EXPECT_EQ(search({"username~=BE"}), Names{"ben"});
    EXPECT_EQ(search({"device_id=d2"}), Names{});
}

TEST_F(Backend, NoticesOfALostAnswerAreDeliveredAgain) {
    NewUser("ana"), NewUser("ben");
    std::string address = service->BackendUrl() + "/10001/", key = "0123456789abcdef0123456789abcdef";
    Http::SendAndWait(HttpRequest::PostForm(address + "session/username/ben/new_completed",
                                            {{"secret_key", key},
                                             {"oppn:mode", "username"},
                                             {"oppn:id", "ana"},
                                             {"result", "win"},
                                             {"send_notification", "1"},
                                             {"custom:user_gameData", std::string(20'000, 'x')}}));
    HttpRequest poll = HttpRequest::Get(address + "notifications/username/ana?secret_key=" + key);
    poll.headers.emplace_back("X-Request-Id", "1");
    std::string first = Http::SendAndWait(poll).body;
    EXPECT_NE(first.find("new_completed_session"), first.npos);
    EXPECT_EQ(Http::SendAndWait(poll).body, first);
}

TEST_F(Backend, ATimerSendsANoticeWhenItEnds) {
    auto owner = NewUser("ana");
    auto poll = [&](std::int64_t later) {
        now += later;
        std::vector<OBMsgType> heard;
        for (auto& message : Mail(owner))
            if (!message.league()) heard.push_back(message.type);
        return heard;
    };
    using Types = std::vector<OBMsgType>;
    ASSERT_TRUE(Asked(AddTimer{owner, 60}));
    EXPECT_EQ(poll(59), Types{});
    EXPECT_EQ(poll(1), Types{OBMsgType::MSG_TYPE_TIMER_COMPLETED});
    EXPECT_EQ(poll(60), Types{});
    auto timer = Asked(AddTimer{.owner = owner, .period = 60});
    EXPECT_EQ(poll(60), Types{OBMsgType::MSG_TYPE_TIMER_COMPLETED});
    EXPECT_EQ(poll(60), Types{OBMsgType::MSG_TYPE_TIMER_COMPLETED});
    EXPECT_TRUE(Asked(CancelTimer{*timer}));
    EXPECT_EQ(poll(600), Types{OBMsgType::MSG_TYPE_TIMER_CANCELLED});
}

TEST(Notices, AreUnderstoodInSeveralForms) {
    auto read = [](const char* text) { return *engine::FromJson<OBNotificationMessage>(text); };
    using Type = OBMsgType;

    auto fight = read(R"({"msg": "New_Completed_Session", "custom": {"from": {"mode": "username", "id": "ana",
        "first_name": "Ana", "profile_scores": {"level": 7}}, "result": "loss", "sessid": "s1", "timestamp": 5,
        "score": {"you": 1.0, "oppn": 3.5}}})");
    Ptr<QV_Session> fought = QV_Session::FromNotice(fight.custom());
    EXPECT_EQ(fought->from.userName + fought->from.firstName, "anaAna");
    EXPECT_EQ(fought->from.score, 3.5);
    EXPECT_EQ(fought->result, QV_Result_Type::Loss);
    auto lost = read(R"({"custom": {"from": {"username": "ana"}, "sessid": "s3", "score": {"you": null, "oppn": 2}}})");
    EXPECT_EQ(QV_Session::FromNotice(lost.custom())->to.score, 0);

    auto answer = read(R"({"msg": "challenge_reply", "custom": {"from": {"mode": "username", "id": "ana"},
        "result": "WIN", "sessid": "s2"}})");
    EXPECT_EQ(QV_Session::FromNotice(answer.custom())->result, QV_Result_Type::Win);

    for (auto [text, type] :
         {std::pair(R"({"msg": "timer", "event": {"event": {"status": "Completed"}}})", Type::MSG_TYPE_TIMER_COMPLETED),
          {R"({"event": {"type": "session_closed", "event": {"sessid": "s"}}})", Type::MSG_TYPE_SESSION_CLOSED},
          {R"({"msg": "clan_invite", "custom": {"invite": {}}})", Type::MSG_TYPE_GROUP_INVITE},
          {R"({"msg": "new_challenge"})", Type::MSG_TYPE_NEW_CHALLENGE},
          {R"({"custom": {"from": 5}})", Type::MSG_TYPE_NONE}})
        EXPECT_EQ(read(text).type, type) << text;

    for (const char* text : {R"({"msg": "user_action", "custom": {"action": "x", "From_User": {"id": "ana"}}})",
                             R"({"msg": "session_closed", "event": {"sessid": "s", "by_user": {"id": "ana"}}})",
                             R"({"event": {"type": "gift_received", "event": {"from": {"id": "ana"}}}})"})
        EXPECT_EQ(read(text).from()["id"].Text(), "ana") << text;
}

TEST_F(Backend, ARequestWithAWrongSecretKeyIsRefused) {
    auto ana = NewUser("ana");
    OBManager::instance->secret_key = "wrong";
    EXPECT_EQ(Asked(LoginProfile{ana}).Error().err_str, "E_ACCESS");
}

struct GetTreasure : GetWallet {  // asks for a member that the service's answer doesn't have
    static constexpr ServiceCall Way{GET, "wallet/{mode}/{id}", "treasure"};
};
struct GetEither : GetWallet {
    static constexpr ServiceCall Way{GET, "wallet/{mode}/{id}", "treasure", "wallet"};
};

TEST_F(Backend, IfAReplyHasTheWholeWalletAndItsChangesTheWholeWalletIsUsed) {
    TestService other;
    other.Answer("/10001/wallet/username/ana/credit", R"({"status": "ok", "updated_wallet": {"currencies": {"a": 1.0}},
        "wallet": {"currencies": {"a": 2.0}}})");
    Point(other.Address());
    EXPECT_EQ(Asked(CreditWallet{{"username", "ana"}, {{"a", 1}}})->GetValue("a"), 2);
}

TEST_F(Backend, NamesOfCustomFieldsGetTheirPrefixOnce) {
    TestService other;
    const std::string path = "/10001/session/username/ana/new_completed";
    other.Answer(path, R"({"status": "error", "error": {"code": 1, "code_str": "E_FULL", "message": ""}})");
    Point(other.Address());
    SendSession fight{{"username", "ana"}, {{"username", "ben"}}, 12.5, "null", "win"};
    fight.custom = {{{"a", "3"}, {"custom:b", "4"}}};
    ASSERT_TRUE(Asked(fight).IsRefused());
    EXPECT_EQ(other.LastBody(path), "secret_key=" + OBManager::instance->secret_key +
                                        "&oppn%3Amode=username&oppn%3Aid=ben&my_score=12.5&oppn_score=null&result=win"
                                        "&send_notification=1&custom%3Aa=3&custom%3Ab=4");
}

TEST(Users, HaveTheirSecondPictureIfTheFirstIsMissing) {
    auto picture = [](const char* user) { return (*engine::FromJson<Ptr<QV_User>>(user))->picUrl; };
    EXPECT_EQ(picture(R"({"username": "ana", "picture_url": "", "image_url": "b"})"), "b");
    EXPECT_EQ(picture(R"({"username": "ana", "picture_url": "a", "image_url": "b"})"), "a");
}

// Other players see either a player's first name or his user name, depending on his attribute `display_name`.
TEST(Users, AreOfferedTheirProfileUnderTheirDisplayName) {
    for (const char* shown : {"FirstName", "Default"}) {
        QV_User user;
        user.ReadAttributes({{"username", "Rusty"}, {"first_name", "AnaVolt"}, {"display_name", shown}});
        QV_Login profile;
        profile.CopyFrom(user);
        EXPECT_EQ(AsyncGameManager::User(profile), user.name) << shown;
    }
}

// Another host must not get the key that identifies the player.
TEST_F(Backend, APlayersSecretKeyIsNotSentAlongARedirect) {
    NewUser("ana");
    TestService stranger;
    stranger.Answer("/elsewhere", R"({"status": "ok", "wallet": {}})");
    std::atomic<int> led = 0;
    Line line(service->Address(), [&](const HttpRequest&, httplib::Response& reply) {
        reply.body.clear(), reply.set_redirect(stranger.Address() + "/elsewhere");
        ++led;
    });
    Point(line.Address() + "/v1/app");
    OBManager::instance->connectionSettings = {1, 10};
    EXPECT_TRUE(Asked(GetWallet{{"username", "ana"}}).IsLost());
    EXPECT_EQ(led, 1);
    EXPECT_EQ(stranger.Asked("/elsewhere"), 0);
}

TEST_F(Backend, ARequestForALeagueNamesTheGameAndTheApp) {
    std::string asked;
    Line line(service->Address(), [&](const HttpRequest& request, auto&) { asked = request.url; });
    QV_ServerLayer::QV_GameID = "1", QV_ServerLayer::AppId = "10001";
    QV_ServerLayer::LeagueInfoUrl_QV = line.Address() + "/qvgamesapi/getLeagueInfo";
    EXPECT_TRUE(Asked(GetLeague{"QV1"}).IsRefused());
    EXPECT_TRUE(asked.ends_with("/inhouse/QV1?gameId=1&appId=10001")) << asked;
}

TEST_F(Backend, APlayersSecretKeyIsOnlySentToTheGamesOwnServices) {
    for (auto [url, isOwn] : {std::pair("http://own:80/v1/app", true), std::pair("http://own:8080/v1/app", false),
                              std::pair("http://elsewhere/v1/app", false)}) {
        HttpRequest request = HttpRequest::Get(url);
        PlayerKey::AddTo(request, {"", "http://own:80"});
        EXPECT_EQ(!request.headers.empty(), isOwn) << url;
        EXPECT_EQ(request.followsRedirects, !isOwn) << url;
    }
}

TEST_F(Backend, AnErrorNamesTheFirstAndTheLastFailure) {
    std::atomic<int> status = 502;
    Line line(service->Address(), [&](const HttpRequest&, httplib::Response& reply) { reply.status = status++; });
    Point(line.Address() + "/v1/app");
    OBManager::instance->connectionSettings = {2, 10};
    OBException error = Asked(GetWallet{{"username", "ana"}}).Error();
    EXPECT_EQ(error.err_msg, "Server error: HTTP status 503");
    ASSERT_TRUE(error.extra_data);
    EXPECT_EQ((*error.extra_data)["STATUS"].Text(), "502");
}

TEST_F(Backend, AFailedRequestIsEitherRefusedOrLost) {
    NewUser("ana");
    EXPECT_TRUE(Asked(GetEither{{"username", "ana"}}));
    EXPECT_TRUE(Asked(GetTreasure{{"username", "ana"}}).IsLost())
        << "an answer without the requested member counts as lost";
    EXPECT_TRUE(Asked(GetWallet{{"username", "ben"}}).IsRefused());
    EXPECT_TRUE(Asked(GetWallet{}).IsLost()) << "a call without a user must not be sent";
    for (auto [answer, code] : {std::pair(R"({"status": "error", "error": {"code": 5}})", 5),
                                std::pair(R"({"status": "error"})", OBException::ServerError),
                                std::pair(R"({"status": "busy", "error": {}})", OBException::ServerError)}) {
        TestService other;
        other.Answer("/10001/wallet/username/ana", answer);
        Point(other.Address());
        EXPECT_EQ(Asked(GetWallet{{"username", "ana"}}).Error().err_code, code) << answer;
    }
    TestService closed;
    closed.Answer("/10001/wallet/username/ana", R"({"status": "Maintenance", "error": {"code": 5}})");
    Point(closed.Address());
    EXPECT_TRUE(Asked(GetWallet{{"username", "ana"}}).IsLost()) << "the call wasn't refused, so it can be repeated";
    closed.Answer("/10001/groups/clan/1", R"({"status": "ok", "clan": null})");
    EXPECT_TRUE(Asked(GetClanInfo{"1"}).IsLost()) << "null is no alliance";
    OBManager::instance->connectionSettings = {2, 1};
    Point("http://127.0.0.1:1/v1/app");
    EXPECT_EQ(Asked(GetWallet{{"username", "ana"}}).Error().err_code, OBException::ServerError);
    SetOnlineForTests(false);
    EXPECT_EQ(Asked(GetWallet{{"username", "ana"}}).Error().err_code, OBException::NoNetwork);
}
