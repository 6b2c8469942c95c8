#pragma once
#include <atomic>
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine {

// A connection whose calls wait: for threads of its user's own. One thread may read while another writes, and any
// thread may Close, which ends their waiting.
class TcpConnection {
public:
    static Result<TcpConnection> Open(const std::string& host, int port, double seconds);
    TcpConnection(TcpConnection&& other) noexcept;
    TcpConnection& operator=(TcpConnection&& other) noexcept;
    ~TcpConnection();

    Result<void> Write(std::string_view bytes);
    // Never waits: a failure, and no more of it, when the other side does not take it all at once.
    Result<void> WriteNow(std::string_view bytes);
    // The next line without its end ("\n" or "\r\n"). A failure when the connection ended.
    Result<std::string> ReadLine(std::size_t longest = 65536);
    void Close();
    bool IsOpen() const { return open_; }

private:
    friend class TcpListener;
    explicit TcpConnection(int socket) : socket_(socket), open_(true) {}
    int socket_ = -1;
    std::atomic<bool> open_ = false;
    std::string read_;
};

// Takes connections from this machine only.
class TcpListener {
public:
    static Result<TcpListener> Open(int port);  // 0: any free one
    TcpListener(TcpListener&& other) noexcept;
    TcpListener& operator=(TcpListener&&) = delete;
    ~TcpListener();

    int Port() const { return port_; }
    Result<TcpConnection> Accept();
    void Close();  // ends a waiting Accept

private:
    TcpListener(int socket, int port) : socket_(socket), port_(port) {}
    int socket_, port_;
};

}  // namespace engine

using engine::TcpConnection;
using engine::TcpListener;
