/*
 * Opens TCP connections, listens for them on the loopback address and asks single questions over
 * UDP, all with POSIX sockets. Connections don't block in the system calls; they try first and
 * then wait in `poll`. Closing from another thread only shuts the socket down, which wakes whoever
 * waits on it, and the destructor frees the descriptor. So an object must not be destroyed or
 * moved while another thread uses it.
 */
#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "engine/net/Tcp.h"
#include "engine/net/Udp.h"

namespace engine {
namespace {

// Owns the list of addresses found for a host. If the lookup fails, the list is empty, and the
// callers' loops end in their usual error.
struct Addresses {
    addrinfo* first = nullptr;
    Addresses(const std::string& host, int port, int type) {
        addrinfo hints{};
        hints.ai_socktype = type;
        if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &first)) first = nullptr;
    }
    ~Addresses() {
        if (first) freeaddrinfo(first);
    }
};

// True means that something happened, not that it went well: `poll` also reports errors and
// hang-ups that weren't asked for. False means a timeout or an interruption by a signal.
bool WaitFor(int socket, short what, double seconds) {
    pollfd one{socket, what, 0};
    return poll(&one, 1, int(seconds * 1000)) == 1;
}

int Connect(const addrinfo& address, double seconds) {
    int socket = ::socket(address.ai_family, address.ai_socktype | SOCK_CLOEXEC | SOCK_NONBLOCK, address.ai_protocol);
    if (socket < 0) return -1;
    int error = 0;
    socklen_t size = sizeof error;
    bool done = connect(socket, address.ai_addr, address.ai_addrlen) == 0;
    // A connection in progress makes the socket writable once it is decided either way, and
    // `SO_ERROR` then tells which. A UDP socket is done at once, as `connect` merely sets its
    // peer.
    if (!done && errno == EINPROGRESS && WaitFor(socket, POLLOUT, seconds))
        done = getsockopt(socket, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
    if (done) return socket;
    close(socket);
    return -1;
}

}  // namespace

// The time limit holds for each address: with two addresses and 3 seconds, a failure can take 6
// seconds. The lookup of the name comes on top.
Result<TcpConnection> TcpConnection::Open(const std::string& host, int port, double seconds) {
    Addresses addresses(host, port, SOCK_STREAM);
    for (addrinfo* at = addresses.first; at; at = at->ai_next)
        if (int socket = Connect(*at, seconds); socket >= 0) {
            int on = 1;
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
            return TcpConnection(socket);
        }
    return Fail("failed to connect to {}:{}", host, port);
}

// The other object is left with -1 and closed, so only one of the two closes the descriptor. Bytes
// that were received but not yet read move along.
TcpConnection::TcpConnection(TcpConnection&& other) noexcept
    : socket_(std::exchange(other.socket_, -1)), open_(other.open_.exchange(false)), read_(std::move(other.read_)) {}
TcpConnection& TcpConnection::operator=(TcpConnection&& other) noexcept {
    if (this == &other) return *this;
    if (socket_ >= 0) close(socket_);
    socket_ = std::exchange(other.socket_, -1);
    open_ = other.open_.exchange(false);
    read_ = std::move(other.read_);
    return *this;
}
TcpConnection::~TcpConnection() {
    if (socket_ >= 0) close(socket_);
}

void TcpConnection::Close() {
    // Doesn't free the socket's number yet, because another thread may still be waiting on it.
    if (open_.exchange(false)) shutdown(socket_, SHUT_RDWR);
}

// Blocks for as long as the other side doesn't read, but checks `open_` at least about once a
// second. After a failure, a part may have been sent.
Result<void> TcpConnection::Write(std::string_view bytes) {
    while (!bytes.empty()) {
        ssize_t sent = open_ ? send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL) : -1;
        if (sent > 0) bytes.remove_prefix(std::size_t(sent));
        else if (open_ && (errno == EAGAIN || errno == EINTR)) WaitFor(socket_, POLLOUT, 1);
        else return Fail("the connection is closed");
    }
    return {};
}

Result<void> TcpConnection::WriteNow(std::string_view bytes) {
    if (open_ && send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL | MSG_DONTWAIT) == ssize_t(bytes.size()))
        return {};
    Close();  // a part may have been sent already
    return Fail("the connection is closed");
}

Result<std::string> TcpConnection::ReadLine(std::size_t longest) {
    for (;;) {
        // Looks into the buffer before receiving, since one `recv` can bring several lines:
        // "a\nb\r\nc" gives "a", then "b", and "c" waits for its line break. If the connection
        // ends first, "c" is not returned.
        if (std::size_t end = read_.find('\n'); end != read_.npos) {
            std::string line = read_.substr(0, end);
            read_.erase(0, end + 1);
            if (line.ends_with('\r')) line.pop_back();
            return line;
        }
        // Checked only between two receives, so a line can exceed `longest` by almost 4096 bytes
        // and still be returned.
        if (read_.size() > longest) return Fail("a line is longer than {} bytes", longest);
        char buffer[4096];
        ssize_t got = open_ ? recv(socket_, buffer, sizeof buffer, 0) : 0;
        if (got > 0) read_.append(buffer, std::size_t(got));
        else if (got < 0 && (errno == EAGAIN || errno == EINTR)) WaitFor(socket_, POLLIN, 1);
        else return Fail("the connection is closed");
    }
}

Result<TcpListener> TcpListener::Open(int port) {
    int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    // `getsockname` writes the real port into `address`, which matters if `port` was 0.
    if (bind(socket, plain, size) || listen(socket, 16) || getsockname(socket, plain, &size)) {
        close(socket);
        return Fail("port {} can't be used: {}", port, std::strerror(errno));
    }
    return TcpListener(socket, ntohs(address.sin_port));
}
TcpListener::TcpListener(TcpListener&& other) noexcept
    : socket_(std::exchange(other.socket_, -1)), port_(other.port_) {}
TcpListener::~TcpListener() {
    if (socket_ >= 0) close(socket_);
}
void TcpListener::Close() { shutdown(socket_, SHUT_RDWR); }
// Goes on waiting if a client has already left again, or if the program has no free file descriptor at the moment.
Result<TcpConnection> TcpListener::Accept() {
    for (;;) {
        int socket = accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
        if (socket >= 0) return TcpConnection(socket);
        // Asking for no events leaves only errors and hang-ups, which a shut down listener reports
        // at once. Otherwise this is a pause of 50 ms, which keeps the loop from spinning while
        // `accept4` fails.
        if (WaitFor(socket_, 0, 0.05)) return Fail("the listener is closed");
    }
}

// Tries the addresses in turn, with the time limit for each wait. An empty datagram counts as an
// answer, and one of more than 2048 bytes is cut off.
Result<std::string> Udp::Ask(const std::string& host, int port, std::string_view question, double seconds) {
    Addresses addresses(host, port, SOCK_DGRAM);
    for (addrinfo* at = addresses.first; at; at = at->ai_next) {
        int socket = Connect(*at, seconds);
        if (socket < 0) continue;
        char buffer[2048];
        ssize_t got = -1;
        if (send(socket, question.data(), question.size(), MSG_NOSIGNAL) >= 0 && WaitFor(socket, POLLIN, seconds))
            got = recv(socket, buffer, sizeof buffer, 0);
        close(socket);
        if (got >= 0) return std::string(buffer, std::size_t(got));
    }
    return Fail("no answer from {}:{}", host, port);
}

}  // namespace engine
