#pragma once
#include <atomic>
#include <string>
#include <string_view>

#include "engine/base/Result.h"

namespace engine {

// One thread may read from a connection while another writes. Any thread may `Close` it.
class TcpConnection {
public:
    static Result<TcpConnection> Open(const std::string& host, int port, double seconds);
    TcpConnection(TcpConnection&& other) noexcept;
    TcpConnection& operator=(TcpConnection&& other) noexcept;
    ~TcpConnection();

    Result<void> Write(std::string_view bytes);
    // Never blocks. If not all bytes can be sent at once, fails and closes the connection.
    Result<void> WriteNow(std::string_view bytes);
    // Returns the next line without its "\n" or "\r\n".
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

// Accepts connections from this machine only.
class TcpListener {
public:
    static Result<TcpListener> Open(int port);  // 0 picks a free port
    TcpListener(TcpListener&& other) noexcept;
    TcpListener& operator=(TcpListener&&) = delete;
    ~TcpListener();

    int Port() const { return port_; }
    Result<TcpConnection> Accept();
    void Close();  // ends a waiting `Accept`

private:
    TcpListener(int socket, int port) : socket_(socket), port_(port) {}
    int socket_, port_;
};

}  // namespace engine

using engine::TcpConnection;
using engine::TcpListener;
