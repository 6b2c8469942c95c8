#pragma once
#include <httplib.h>

#include <future>
#include <list>
#include <mutex>

// An HTTP server with a thread for each connection, so that idle connections block nobody. Any program on this machine
// can connect. If there are too many connections, the oldest one that hasn't sent a valid request is closed.
class HttpDoor : public httplib::Server {
public:
    HttpDoor();
    void Serve();  // call it after binding the port; returns after `stop`
    void LetIn();  // call it for a valid request, on the thread that serves it

private:
    class Threads;
    bool process_and_close_socket(socket_t socket) override;
    void CloseOldestStranger();

    std::mutex mutex_;
    std::list<socket_t> strangers_;  // connections that haven't sent a valid request yet, the oldest first
};
