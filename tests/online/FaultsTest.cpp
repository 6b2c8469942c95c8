// A line between client and service that loses, delays, cuts, repeats or garbles replies: five of so many.
#include <httplib.h>

#include <random>
#include <thread>

#include "Asked.h"
#include "BackendFixture.h"
#include "app/GameScenes.h"
#include "engine/base/Text.h"
#include "engine/scene/Scenes.h"
#include "online/records/ScoreCalls.h"
#include "online/records/WalletCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "ui/PopupManager.h"
#include "ui/UIManager.h"

namespace {

class BadLine {
public:
    BadLine(std::string target, std::uint32_t seed, unsigned outOf)
        : target_(std::move(target)), outOf_(outOf), chance_(seed) {
        server_.new_task_queue = [] { return new httplib::ThreadPool(64); };
        server_.set_keep_alive_max_count(1u << 30);
        server_.Get(".*", [this](auto& request, auto& reply) { Pass(request, "", reply); });
        server_.Post(".*", [this](auto& request, auto& reply, const httplib::ContentReader& read) {
            std::string body;
            read([&](const char* data, std::size_t size) { return body.append(data, size), true; });
            Pass(request, body, reply);
        });
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~BadLine() {
        server_.stop();
        thread_.join();
    }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_); }
    std::atomic<int> faults = 0;

private:
    void Pass(const httplib::Request& request, const std::string& body, httplib::Response& reply) {
        HttpRequest onward{request.method == "GET" ? HttpRequest::Method::Get : HttpRequest::Method::Post,
                           target_ + request.target,
                           {},
                           body};
        for (const char* name : {"Content-Type", "X-Request-Id"})
            if (request.has_header(name)) onward.headers.emplace_back(name, request.get_header_value(name));
        int fault;
        {
            std::lock_guard lock(mutex_);
            fault = int(chance_() % outOf_);
        }
        if (fault < 5) ++faults;
        engine::HttpReply first = Http::SendAndWait(onward);
        std::string answer = first.body;
        reply.set_header("Date", std::string(first.Header("Date")));
        if (fault == 0) answer = Http::SendAndWait(onward).body;  // asked twice
        if (fault == 1) std::this_thread::sleep_for(std::chrono::milliseconds(1200));
        if (fault == 2) answer = answer.substr(0, answer.size() / 2);  // whole, but no JSON any more
        if (fault == 3 || fault == 4) {                                // cut off: nothing, or half of it
            std::size_t sent = fault == 3 ? 0 : answer.size() / 2;
            reply.set_content_provider(answer.size(), "application/json",
                                       [=](std::size_t offset, std::size_t, httplib::DataSink& sink) {
                                           if (offset >= sent) return false;
                                           return sink.write(answer.data() + offset, sent - offset);
                                       });
            return;
        }
        reply.set_content(answer, "application/json");
    }

    std::string target_;
    unsigned outOf_;
    httplib::Server server_;
    std::mt19937 chance_;
    std::mutex mutex_;
    std::thread thread_;
    int port_ = 0;
};

class Faults : public BackendFixture {};

TEST_F(Faults, ABadLineChangesNothingInTheEnd) {
    const int count = std::getenv("TEST_LONG") ? 5000 : 600;
    auto ana = Make<OBUser>("username", "ana");
    ASSERT_FALSE(Do(Events::UserProfile::OnProfileCreated, Events::UserProfile::OnProfileCreationFailed,
                    [&] { OBUser::Create("username", "ana", {}, ""); }));
    BadLine line(service->Address(), 5, 25);
    Point(line.Address() + "/v1/app");
    OBManager::instance->connectionSettings = {10, 1};
    Http::SetFrameWait(0.05);

    int answered = 0, failed = 0;
    auto fail = [&](const OBException& e, const std::string&) { ++failed, ADD_FAILURE() << e.Message(); };
    auto count1 = [&](auto& answer) { answer ? ++answered : (++failed, ADD_FAILURE(), 0); };
    Events::OBManager::OnServerError.Add(this, fail);
    for (int sent = 0; sent < count;) {
        for (; sent < count && sent < answered + 40; ++sent) {
            if (sent % 2) AskService(CreditWallet{{"username", "ana"}, {{"currency_1", 1}}}, {this, count1});
            else AskService(UpdateProfileScores{{"username", "ana"}, "", {{"x1", "+1"}}}, {this, count1});
        }
        engine::Frame();
    }
    ASSERT_TRUE(RunUntil([&] { return answered + failed == count; }, 600));
    EXPECT_GT(line.faults, count / 10);

    Http::Close();
    Point(service->BackendUrl());
    ASSERT_FALSE(
        Do(Events::UserProfile::OnLoginSucceeded, Events::UserProfile::OnLoginFailed, [&] { ana->Login("", ""); }));
    EXPECT_EQ(ana->wallet.GetValue("currency_1"), count / 2);
    EXPECT_EQ(ana->profile_scores.scores["x1"], count / 2);
}

TEST_F(Faults, TheGameStartsOrSaysWhyItDoesNot) {
    const std::uint32_t count = std::getenv("TEST_LONG") ? 60 : 5;
    GameScenes::Register();
    for (std::uint32_t seed = 1; seed <= count; ++seed) {
        BadLine line(service->Address(), seed, 8);
        engine::Reset();
        setenv("GAME_SERVICE", line.Address().c_str(), 1);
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

}  // namespace
