#include "engine/net/TcpLines.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

#include "engine/base/MainThread.h"
#include "engine/net/Tcp.h"

namespace engine {
namespace {

// The connections whose server is to say something next.
struct Expected {
    std::mutex mutex;
    std::condition_variable changed;
    std::set<const void*> from;

    void Add(const void* link) {
        std::lock_guard lock(mutex);
        from.insert(link);
    }
    void Remove(const void* link) {
        std::lock_guard lock(mutex);
        if (from.erase(link)) changed.notify_all();
    }
};
Expected& TheExpected() {
    static Expected* expected = new Expected;
    return *expected;
}

}  // namespace

struct TcpLines::Link : std::enable_shared_from_this<Link> {
    explicit Link(TcpLines* lines) : owner(lines) {}
    void Run(const std::string& host, int port);
    std::string Read(TcpConnection opened);  // until it ends, and why
    template <class Tell>
    void Post(Tell tell);
    void End();

    TcpLines* owner;  // for the main thread only; none once it is gone
    std::mutex mutex;
    std::optional<TcpConnection> connection;  // made by the reader, then it stays
    std::atomic<bool> ended = false;
    std::atomic<int> untold = 0;
};

// Tells the owner, if there still is one. A server that says more than the game takes in has to wait.
template <class Tell>
void TcpLines::Link::Post(Tell tell) {
    while (untold > 1000 && !ended) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    ++untold;
    MainThread::Post([link = shared_from_this(), tell = std::move(tell)] {
        --link->untold;
        if (link->owner) tell(*link->owner);
    });
    TheExpected().Remove(this);
}

void TcpLines::Link::End() {
    std::lock_guard lock(mutex);
    ended = true;
    if (connection) connection->Close();
}

std::string TcpLines::Link::Read(TcpConnection opened) {
    {
        std::lock_guard lock(mutex);
        if (ended) return "";
        connection.emplace(std::move(opened));
    }
    Post([](TcpLines& lines) { lines.OnOpened(); });
    for (;;) {
        Result<std::string> line = connection->ReadLine(LongestLine);
        if (!line) return line.Error();
        Post([text = std::move(*line)](TcpLines& lines) { lines.OnLine(text); });
    }
}

void TcpLines::Link::Run(const std::string& host, int port) {
    Result<TcpConnection> opened = TcpConnection::Open(host, port, 5);
    std::string why = opened ? Read(std::move(*opened)) : opened.Error();
    End();
    Post([why](TcpLines& lines) { lines.OnClosed(why); });
}

TcpLines::TcpLines(const std::string& host, int port) : link_(std::make_shared<Link>(this)) {
    TheExpected().Add(link_.get());
    // No work of the Worker's, which ends by itself. It holds on to nothing but the link.
    std::thread([link = link_, host, port] { link->Run(host, port); }).detach();
}
TcpLines::~TcpLines() {
    ExpireMark();
    link_->owner = nullptr;
    link_->End();
    TheExpected().Remove(link_.get());
}

void TcpLines::Send(std::string_view line) {
    std::lock_guard lock(link_->mutex);
    if (!link_->connection) return;
    TheExpected().Add(link_.get());
    (void)link_->connection->WriteNow(std::string(line) + "\r\n");
}

void TcpLines::WaitInFrame() {
    constexpr auto Longest = std::chrono::milliseconds(100);
    Expected& expected = TheExpected();
    std::unique_lock lock(expected.mutex);
    expected.changed.wait_for(lock, Longest, [&] { return expected.from.empty(); });
    expected.from.clear();  // that was not answered
}

}  // namespace engine
