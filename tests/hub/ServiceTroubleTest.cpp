// The service doesn't answer, answers late or sends nonsense: the game must continue, or explain what is wrong.
#include <httplib.h>

#include <cstdlib>
#include <thread>

#include "GameScenes.h"
#include "Test.h"
#include "Ui.h"
#include "config/TestService.h"
#include "engine/base/FileWriter.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Scenes.h"
#include "hub/GameManager.h"
#include "localservice/LocalService.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"

namespace {

struct Trouble {
    const char* name;
    bool listens = true;
    int status = 200;
    const char* answer = nullptr;  // null: the real answer, but late
    bool IsOnlyLate() const { return listens && !answer; }
};

class TroubledService {
public:
    explicit TroubledService(const Trouble& trouble) : trouble_(trouble), real_({}) {
        server_.new_task_queue = [] { return new httplib::ThreadPool(32); };
        auto answer = [this](const httplib::Request& request, httplib::Response& reply) { Answer(request, reply); };
        server_.Get(".*", answer).Post(".*", answer);
        int port = trouble.listens ? server_.bind_to_any_port("127.0.0.1") : 1;
        setenv("GAME_SERVICE", ("http://127.0.0.1:" + std::to_string(port)).c_str(), 1);
        if (!trouble.listens) return;
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~TroubledService() {
        engine::Http::Close();
        server_.stop();
        if (thread_.joinable()) thread_.join();
        unsetenv("GAME_SERVICE");
    }

private:
    void Answer(const httplib::Request& request, httplib::Response& reply) {
        reply.status = trouble_.status;
        if (trouble_.answer) return reply.set_content(trouble_.answer, "text/plain");
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        using Method = engine::HttpRequest::Method;
        engine::HttpReply real =
            engine::Http::SendAndWait({request.method == "GET" ? Method::Get : Method::Post,
                                       real_.Address() + request.target,
                                       {{"Content-Type", request.get_header_value("Content-Type")}},
                                       request.body});
        reply.status = real.status;
        reply.set_content(real.body, "application/json");
    }

    Trouble trouble_;
    LocalService real_;
    httplib::Server server_;
    std::thread thread_;
};

struct WithTrouble : testing::TestWithParam<Trouble> {
    void SetUp() override {
        engine::Http::SetFrameWait(5);
        engine::FileWriter::Flush();
        for (const std::string& file : Files::List(Files::DataFolder()))
            Files::Remove(Files::DataFolder() + "/" + file);
        Settings::Reload();
        GameScenes::Register();
    }
    void TearDown() override { engine::Reset(); }
    static bool Fights() {
        return RunUntil([] { return GameManager::State() == eGameState::GAME; }, 30);
    }
    Ui ui;
};

TEST_P(WithTrouble, ANewPlayerCanFightWithoutAWorkingService) {
    TroubledService service(GetParam());
    Scenes::Load("_Intro");
    ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelMenuEula", "OnButton_Accept"); }, 20));
    engine::RunFrames(30);
    ASSERT_TRUE(ui.Press("PanelMenuEula", "OnButton_Accept"));
    ASSERT_TRUE(Fights());

    engine::Reset();
    Scenes::Load("_Intro");
    EXPECT_TRUE(Fights()) << "the first fight must start again, because he hasn't won it";
}

// After an error, the player sees a message, and can go on when the service is back. If the service is only slow, there
// is no error.
TEST_P(WithTrouble, APlayerWithAnAccountCanTryAgainAfterAnError) {
    Settings::SetInt("EulaAccepted", 1);
    QV_AsyncMultiplayer::SaveLogin("Rusty", "", QV_Login_Type::UserName);
    {
        TroubledService service(GetParam());
        Scenes::Load("_Intro");
        if (GetParam().IsOnlyLate()) {
            EXPECT_TRUE(Fights());
            return;
        }
        ASSERT_TRUE(RunUntil([&] { return ui.CanPress("PanelPopupOk", "OnButton_Center"); }, 30));
    }
    engine::RunFrames(30);
    ASSERT_TRUE(ui.Press("PanelPopupOk", "OnButton_Center"));
    EXPECT_TRUE(Fights());
}

INSTANTIATE_TEST_SUITE_P(Services, WithTrouble,
                         testing::Values(Trouble{.name = "Absent", .listens = false},
                                         Trouble{.name = "Failing", .status = 500, .answer = ""},
                                         Trouble{.name = "Slow"},
                                         Trouble{.name = "TalkingNonsense", .answer = "<html>Sign in to this network"}),
                         [](auto& info) { return std::string(info.param.name); });

// Another player may end a service that friends share, even on this machine, and the game must notice it.
TEST(SharedServices, AreAskedWhetherTheyStillAnswerFromTheGamesStart) {
    engine::Http::SetFrameWait(5);
    GameScenes::Register();
    setenv("no_proxy", "*", 1);
    // The second address also leads to this machine, but doesn't look like it.
    for (const char* host : {"127.0.0.1", "0.0.0.0"}) {
        TestService service;
        setenv("GAME_SERVICE", engine::Replace(service.Address(), "127.0.0.1", host).c_str(), 1);
        SetOnlineForTests(true);
        Scenes::Load("_Intro");
        EXPECT_TRUE(RunUntil([&] { return service.Asked("/date.txt") > 0; }, 20)) << host;
        engine::Reset();
        SetOnlineForTests({});
        unsetenv("GAME_SERVICE");
    }
}

}  // namespace
