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

// The connections that `WaitInFrame` waits for.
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
    std::string Read(TcpConnection opened);  // returns why the connection ended
    template <class Tell>
    void Post(Tell tell);
    void End();

    TcpLines* owner;  // used only by the main thread; null once the owner is destroyed
    std::mutex mutex;
    std::optional<TcpConnection> connection;  // set once by the reading thread
    std::atomic<bool> ended = false;
    std::atomic<int> untold = 0;
};

// Calls `tell` on the main thread, if the owner still exists. While more than 1000 calls are waiting there, the reading
// thread waits, too.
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
    // Not a `Worker`, because the program would wait for it at the end.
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
    expected.from.clear();  // stops waiting for servers that didn't answer
}

}  // namespace engine
