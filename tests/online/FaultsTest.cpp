// Tests the game over a connection that delays, cuts or loses some of the service's answers, or repeats requests.
#include "Asked.h"
#include "BackendFixture.h"
#include "BadLine.h"
#include "GameScenes.h"
#include "engine/base/Text.h"
#include "engine/scene/Scenes.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/ScoreCalls.h"
#include "online/records/WalletCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "screens/frame/UIManager.h"
#include "ui/PopupManager.h"

namespace {

class Faults : public BackendFixture {};
// A suite of its own, because its test waits a lot, and suites run at the same time.
class StartWithFaults : public BackendFixture {};

TEST_F(Faults, AFaultyConnectionLosesAndRepeatsNoChange) {
    const int count = std::getenv("TEST_LONG") ? 5000 : 600;
    std::vector<UserId> users;  // changes of one user wait for each other, so several users are faster
    for (int i = 0; i < 10; ++i) users.push_back(NewUser("user" + std::to_string(i)));
    BadLine bad(service->Address(), 5, 25);
    Point(bad.line.Address() + "/v1/app");
    // So many attempts that no call is given up, even on a busy machine.
    OBManager::instance->connectionSettings = {100000, 1};
    Http::SetFrameWait(0.05);

    int answered = 0, failed = 0;
    auto count1 = [&](auto& answer) { answer ? ++answered : (++failed, ADD_FAILURE(), 0); };
    for (int sent = 0; sent < count;) {
        for (; sent < count && sent < answered + 40; ++sent) {
            const UserId& user = users[std::size_t(sent / 2) % users.size()];
            if (sent % 2) AskService(CreditWallet{user, {{"currency_1", 1}}}, {this, count1});
            else AskService(UpdateProfileScores{user, "", {{"x1", "+1"}}}, {this, count1});
        }
        engine::Frame();
    }
    ASSERT_TRUE(RunUntil([&] { return answered + failed == count; }, 600));
    EXPECT_GT(bad.faults, count / 10);

    Http::Close();
    Point(service->BackendUrl());
    for (const UserId& user : users) {
        auto profile = Asked(GetProfile{user});
        EXPECT_EQ((*profile)->wallet->GetValue("currency_1"), count / 20);
        EXPECT_EQ((*profile)->profileScores->x1, count / 20);
    }
}

TEST_F(StartWithFaults, AStartOverAFaultyConnectionSucceedsOrExplainsItself) {
    const std::uint32_t count = std::getenv("TEST_LONG") ? 60 : 5;
    GameScenes::Register();
    for (std::uint32_t seed = 1; seed <= count; ++seed) {
        BadLine bad(service->Address(), seed, 8);
        engine::Reset();
        setenv("GAME_SERVICE", bad.line.Address().c_str(), 1);
        QV_AsyncMultiplayer::SaveLogin("Bot_07", "", QV_Login_Type::UserName);
        QV_ServerLayer::connect_timeout = 1;
        Http::SetFrameWait(0.3);
        Scenes::Load("_Intro");
        EXPECT_TRUE(RunUntil(
            [] {
                return UIManager::InitializationComplete ||
                       (PopupManager::Instance && PopupManager::Instance->PopupActive());
            },
            30));
        EXPECT_TRUE(RunUntil([] { return !QV_AsyncMultiplayer::IsBusy(); }, 30));
        engine::Reset();
    }
    unsetenv("GAME_SERVICE");
}

// The service's answer contains the profile of another player, as from a proxy that mixes up its cached answers.
TEST_F(Faults, AnotherPlayersProfileIsNotTakenForThePlayersOwn) {
    std::atomic<bool> mixedUp = true;
    Line line(service->Address(), [&](const HttpRequest& asked, httplib::Response& reply) {
        std::string other = engine::Replace(asked.url, "profile/username/Bot_07?", "profile/username/Bot_14?");
        if (mixedUp && other != asked.url) reply.body = Http::SendAndWait(HttpRequest::Get(other)).body;
    });
    GameScenes::Register();
    setenv("GAME_SERVICE", line.Address().c_str(), 1);
    QV_AsyncMultiplayer::SaveLogin("Bot_07", "", QV_Login_Type::UserName);
    for (bool isWrong : {true, false}) {
        engine::Reset();
        mixedUp = isWrong;
        Scenes::Load("_Intro");
        EXPECT_TRUE(
            RunUntil([] { return UIManager::InitializationComplete || PopupManager::Instance->PopupActive(); }, 30));
        EXPECT_EQ(UIManager::InitializationComplete, !isWrong);
        EXPECT_EQ(QV_AsyncMultiplayer::userName, "Bot_07");
    }
    engine::Reset();
    unsetenv("GAME_SERVICE");
}

}  // namespace
