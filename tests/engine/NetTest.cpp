#include <httplib.h>
#include <sys/resource.h>

#include <atomic>
#include <thread>

#include "Test.h"
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"

namespace {

class Http : public testing::Test, public engine::Tracked {
protected:
    void SetUp() override {
        server.Post("/form", [](auto& request, auto& reply) {
            reply.set_header("X-Echo", request.get_header_value("X-Ask"));
            reply.set_content(request.get_param_value("a b") + "|" + request.get_param_value("c"), "text/plain");
        });
        server.Get("/angry",
                   [](auto&, auto& reply) { reply.status = 418, reply.set_content("a teapot", "text/plain"); });
        server.Get("/slow", [](auto&, auto& reply) {
            std::this_thread::sleep_for(std::chrono::milliseconds(400));
            reply.set_content("late", "text/plain");
        });
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        while (!server.is_running()) std::this_thread::yield();
        engine::Http::SetFrameWait(5);
    }
    void TearDown() override {
        engine::Http::Close();
        server.stop();
        thread.join();
    }
    std::string Url(std::string_view path) { return "http://127.0.0.1:" + std::to_string(port) + std::string(path); }
    HttpReply Ask(HttpRequest request) {
        HttpReply answer;
        int answers = 0;
        engine::Http::Send(std::move(request), {this, [&](const HttpReply& reply) { answer = reply, ++answers; }});
        engine::RunFrames(3);
        EXPECT_EQ(answers, 1);
        return answer;
    }

    httplib::Server server;
    std::thread thread;
    int port = 0;
};

TEST_F(Http, FormsAndHeadersAreSentAndReceived) {
    HttpRequest request = HttpRequest::PostForm(Url("/form"), {{"a b", "1+1 = 2 & \xC3\xA4"}, {"c", "%41"}});
    request.headers.emplace_back("X-Ask", "hello");
    HttpReply reply = Ask(request);
    EXPECT_EQ(reply.status, 200);
    EXPECT_EQ(reply.body, "1+1 = 2 & \xC3\xA4|%41");
    EXPECT_EQ(reply.Header("x-echo"), "hello");
}

TEST_F(Http, FailuresSayWhatFailed) {
    HttpReply angry = Ask(HttpRequest::Get(Url("/angry")));
    EXPECT_FALSE(angry.Ok());
    EXPECT_EQ(angry.status, 418);
    EXPECT_EQ(angry.body, "a teapot");

    HttpRequest slow = HttpRequest::Get(Url("/slow"));
    slow.deadline = 0.05;
    EXPECT_EQ(Ask(slow).trouble, HttpReply::Trouble::Timeout);
    EXPECT_EQ(Ask(HttpRequest::Get("http://127.0.0.1:1/")).trouble, HttpReply::Trouble::Connect);
    EXPECT_FALSE(Ask(HttpRequest::Get("file:///etc/hostname")).Ok());
}

TEST_F(Http, NoAnswerComesAfterAnAbortOrForADestroyedOwner) {
    struct Owner : engine::Tracked {};
    int answers = 0;
    auto count = [&](const HttpReply&) { ++answers; };
    {
        Owner owner;
        engine::Http::Send(HttpRequest::Get(Url("/angry")), {&owner, count});
    }
    engine::Http::Abort(engine::Http::Send(HttpRequest::Get(Url("/slow")), {this, count}));
    engine::RunFrames(5);
    EXPECT_EQ(answers, 0);
    EXPECT_EQ(engine::Http::Pending(), 0);
}

TEST_F(Http, AddressesAndFormsAreEscapedDifferently) {
    EXPECT_EQ(engine::Http::EscapeAddress("http://h/a b/(c)+<d>%41%"), "http://h/a%20b/(c)+%3Cd%3E%41%25");
    EXPECT_EQ(engine::Http::EscapePart("a/b?c#d +"), "a%2Fb%3Fc%23d%20%2B");
    HttpFields fields{{"x", "1"}, {"x", "a=b&c"}, {"y:z", ""}};
    EXPECT_EQ(engine::Http::EncodeForm(fields), "x=1&x=a%3Db%26c&y%3Az=");
    EXPECT_EQ(engine::Http::DecodeForm("x=1&x=a%3Db%26c&y%3Az="), fields);
}

TEST(Tcp, LinesArriveCompleteAndClosingEndsAWaitingRead) {
    auto listener = TcpListener::Open(0);
    ASSERT_TRUE(listener);
    std::thread server([&] {
        auto peer = listener->Accept();
        ASSERT_TRUE(peer);
        EXPECT_EQ(*peer->ReadLine(), "NICK ana");
        ASSERT_TRUE(peer->Write(":host 001 "));
        ASSERT_TRUE(peer->Write("ana\r\nnext\n"));
        EXPECT_FALSE(peer->ReadLine());  // fails when the other side closes the connection
    });
    auto connection = TcpConnection::Open("127.0.0.1", listener->Port(), 2);
    ASSERT_TRUE(connection);
    ASSERT_TRUE(connection->Write("NICK ana\r\n"));
    EXPECT_EQ(*connection->ReadLine(), ":host 001 ana");
    EXPECT_EQ(*connection->ReadLine(), "next");
    std::thread closer([&] { connection->Close(); });
    EXPECT_FALSE(connection->ReadLine());
    closer.join();
    server.join();
}

TEST(Tcp, TheListenerSurvivesALackOfFileDescriptors) {
    auto listener = TcpListener::Open(0);
    ASSERT_TRUE(listener);
    auto guest = TcpConnection::Open("127.0.0.1", listener->Port(), 2);  // waits to be accepted
    ASSERT_TRUE(guest);
    rlimit usual{};
    ASSERT_EQ(getrlimit(RLIMIT_NOFILE, &usual), 0);
    rlimit full{3, usual.rlim_max};  // allows no open files except standard input, output and error
    setrlimit(RLIMIT_NOFILE, &full);
    std::atomic<bool> isIn = false, isClosed = false;
    std::thread server([&] {
        isIn = bool(listener->Accept());
        isClosed = !listener->Accept();
    });
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    setrlimit(RLIMIT_NOFILE, &usual);
    while (!isIn && !isClosed) std::this_thread::yield();
    EXPECT_TRUE(isIn);
    listener->Close();
    server.join();
    EXPECT_TRUE(isClosed);
}

}  // namespace
