// Other users of this machine, and web pages in its browser, can also reach the port of the game's service. The service
// must refuse them, and they must not block it.
#include <chrono>
#include <thread>

#include "Test.h"
#include "engine/base/Text.h"
#include "engine/net/Http.h"
#include "engine/net/Tcp.h"
#include "localservice/LocalService.h"

TEST(ServiceDoor, OpensOnlyForTheProgramThatStartedTheService) {
    LocalService service({}), other({});
    const std::string& address = service.Address();
    std::string withoutKey = address.substr(0, address.rfind('/'));
    std::string withAnotherKey = withoutKey + other.Address().substr(other.Address().rfind('/'));
    struct Case {
        std::string address;
        HttpFields headers;
        int status;
    };
    const Case cases[] = {{address, {}, 200},
                          {withoutKey, {}, 403},
                          {withAnotherKey, {}, 403},
                          {address, {{"Host", "a-page.example"}}, 403},
                          {address, {{"Origin", "http://a-page.example"}}, 403}};
    for (const Case& c : cases)
        for (std::string path : {"/v1/app/10001/profile/username/Bot_07", "/gameVariables", "/news", "/generate_204"}) {
            HttpRequest request = HttpRequest::PostForm(c.address + path, {{"secret_key", "any"}});
            request.headers.insert(request.headers.end(), c.headers.begin(), c.headers.end());
            // The service has no news here, so it answers 404.
            int wanted = path == "/news" && c.status == 200 ? 404 : c.status;
            EXPECT_EQ(Http::SendAndWait(request).status, wanted) << request.url << " " << c.headers.size();
        }
}

// Any program can connect to the service, and keep its requests unfinished by sending a byte now and then.
TEST(ServiceDoor, UnfinishedRequestsBlockNobody) {
    LocalService service({});
    const std::string port = Split(service.Address(), "/").at(2).substr(std::string_view("127.0.0.1:").size());
    std::vector<TcpConnection> strangers;
    for (int i = 0; i < 420; ++i) {
        strangers.push_back(*TcpConnection::Open("127.0.0.1", ParseInt(port), 5));
        (void)strangers.back().Write("GET /a HTTP/1.1\r\nSlowly: ");
    }
    std::jthread slowly([&](std::stop_token stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(200)))
            for (TcpConnection& stranger : strangers) (void)stranger.Write("a");
    });
    EXPECT_EQ(Http::SendAndWait(HttpRequest::Get(service.Address() + "/generate_204", 30)).status, 200);
}

// One player's program opens hundreds of connections to the service, and uses each of them again and again.
TEST(ServiceDoor, NobodyCanKeepOtherPlayersOut) {
    LocalService service({.isShared = true});
    const std::vector<std::string> parts = Split(service.Address(), "/");
    const std::string port = parts.at(2).substr(std::string_view("127.0.0.1:").size()),
                      request = "GET /" + parts.at(3) + "/generate_204 HTTP/1.1\r\nHost: " + parts.at(2) + "\r\n\r\n";
    std::vector<TcpConnection> held;
    for (int i = 0; i < 420; ++i) {
        held.push_back(*TcpConnection::Open("127.0.0.1", ParseInt(port), 5));
        (void)held.back().Write(request);
    }
    std::jthread again([&](std::stop_token stop) {
        for (; !stop.stop_requested(); std::this_thread::sleep_for(std::chrono::milliseconds(500)))
            for (TcpConnection& connection : held) (void)connection.Write(request);
    });
    EXPECT_EQ(Http::SendAndWait(HttpRequest::Get(service.Address() + "/generate_204", 10)).status, 200);
}

// The HTTP library would keep any number of headers in memory.
TEST(ServiceDoor, ARequestWithEndlessHeadersIsCutOff) {
    LocalService service({});
    const std::string port = Split(service.Address(), "/").at(2).substr(std::string_view("127.0.0.1:").size());
    TcpConnection stranger = *TcpConnection::Open("127.0.0.1", ParseInt(port), 5);
    bool isOpen = bool(stranger.Write("GET /a HTTP/1.1\r\n"));
    std::size_t sent = 0;
    for (; isOpen && sent < (64u << 20); sent += 8000)
        isOpen = bool(stranger.Write("A: " + std::string(7995, 'x') + "\r\n"));
    EXPECT_FALSE(isOpen);
}

// Each connection sends nearly all of a large request, and then waits.
TEST(ServiceDoor, UnfinishedRequestsDoNotFillTheMemory) {
    LocalService service({.isShared = true});
    const std::vector<std::string> parts = Split(service.Address(), "/");
    const std::string port = parts.at(2).substr(std::string_view("127.0.0.1:").size()),
                      head = "POST /" + parts.at(3) + "/news HTTP/1.1\r\nHost: " + parts.at(2) +
                             "\r\nContent-Length: 8000000\r\n\r\n",
                      piece(1 << 20, 'x');
    std::vector<TcpConnection> held;
    int cutOff = 0;
    for (int i = 0; i < 14; ++i) {
        held.push_back(*TcpConnection::Open("127.0.0.1", ParseInt(port), 5));
        bool isOpen = bool(held.back().Write(head));
        for (int sent = 0; sent < 7 && isOpen; ++sent) isOpen = bool(held.back().Write(piece));
        cutOff += !isOpen;
    }
    EXPECT_GT(cutOff, 0);
    EXPECT_EQ(Http::SendAndWait(HttpRequest::Get(service.Address() + "/generate_204", 10)).status, 200);
}
