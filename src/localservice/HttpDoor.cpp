#include "localservice/HttpDoor.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <thread>

namespace {

constexpr std::size_t MostConnections = 400;
// Bytes that a connection may send before its request is known to be valid: the first line and the headers.
constexpr std::size_t LargestHead = 64u << 10;
constexpr int Patience = 2000;  // milliseconds without data after which a connection is closed

bool IsReady(socket_t socket, short what) {
    pollfd asked{socket, what, 0};
    return poll(&asked, 1, Patience) > 0;
}

thread_local socket_t served = INVALID_SOCKET;
thread_local std::size_t headSize = 0;  // bytes read so far of a request that isn't known to be valid yet
thread_local bool isValid = false;

class Connection : public httplib::Stream {
public:
    explicit Connection(socket_t socket) : socket_(socket) {}
    bool is_readable() const override { return used_ < filled_ || IsReady(socket_, POLLIN); }
    bool is_writable() const override { return IsReady(socket_, POLLOUT); }
    ssize_t read(char* to, std::size_t size) override {
        if (used_ == filled_) {
            if (!is_readable()) return -1;
            const ssize_t count = recv(socket_, buffer_.data(), buffer_.size(), 0);
            if (count <= 0) return count;
            if (!isValid && (headSize += std::size_t(count)) > LargestHead) return isTooLarge_ = true, -1;
            used_ = 0, filled_ = std::size_t(count);
        }
        const std::size_t count = std::min(size, filled_ - used_);
        std::copy_n(buffer_.begin() + used_, count, to);
        used_ += count;
        return ssize_t(count);
    }
    ssize_t write(const char* text, std::size_t size) override {
        return is_writable() ? send(socket_, text, size, MSG_NOSIGNAL) : -1;
    }
    void get_remote_ip_and_port(std::string& ip, int& port) const override { ip = "127.0.0.1", port = 0; }
    void get_local_ip_and_port(std::string& ip, int& port) const override { ip = "127.0.0.1", port = 0; }
    socket_t socket() const override { return socket_; }
    bool IsTooLarge() const { return isTooLarge_; }

private:
    socket_t socket_;
    std::array<char, 16384> buffer_;
    std::size_t used_ = 0, filled_ = 0;
    bool isTooLarge_ = false;
};

}  // namespace

class HttpDoor::Threads : public httplib::TaskQueue {
public:
    explicit Threads(HttpDoor& door) : door_(door) {}
    void enqueue(std::function<void()> serve) override {
        auto hasEnded = [](auto& one) { return one.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
        constexpr int Ending = 20;  // milliseconds in which a closed connection usually ends
        for (int waited = 0; std::erase_if(open_, hasEnded), open_.size() >= MostConnections; ++waited) {
            if (waited % Ending == 0) door_.CloseOldest();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        try {
            open_.push_back(std::async(std::launch::async, serve));
        } catch (const std::system_error&) {
            serve();  // the machine has no more threads, so this one serves the connection
        }
    }
    void shutdown() override { open_.clear(); }  // waits until all connections have ended

private:
    HttpDoor& door_;
    std::vector<std::future<void>> open_;
};

HttpDoor::HttpDoor() {
    new_task_queue = [this] { return new Threads(*this); };
}

void HttpDoor::Serve() {
    // Lets more connections wait than the 5 that the library allows.
    ::listen(svr_sock_, int(MostConnections));
    listen_after_bind();
}

void HttpDoor::CloseOldest() {
    std::lock_guard lock(mutex_);
    std::list<socket_t>& connections = strangers_.empty() ? known_ : strangers_;
    if (connections.empty()) return;
    ::shutdown(connections.front(), SHUT_RDWR);  // the connection's own thread then closes the socket
    connections.pop_front();
}
void HttpDoor::Forget(socket_t socket) { strangers_.remove(socket), known_.remove(socket); }
void HttpDoor::LetIn() {
    isValid = true;
    std::lock_guard lock(mutex_);
    Forget(served);
    known_.push_back(served);
}

bool HttpDoor::process_and_close_socket(socket_t socket) {
    served = socket;
    {
        std::lock_guard lock(mutex_);
        strangers_.push_back(socket);
    }
    Connection connection(socket);
    bool isServed = true, isClosed = false;
    while (isServed && !isClosed && !connection.IsTooLarge() && svr_sock_ != INVALID_SOCKET &&
           connection.is_readable()) {
        isValid = false, headSize = 0;
        isServed = process_request(connection, false, isClosed, nullptr) && isValid;
    }
    {
        std::lock_guard lock(mutex_);
        Forget(socket);
    }
    ::shutdown(socket, SHUT_RDWR);
    close(socket);
    return isServed;
}
