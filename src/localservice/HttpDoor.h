#pragma once
#include <httplib.h>

#include <future>
#include <list>
#include <mutex>

// Has a thread for each connection. If there are too many, the oldest one without a valid request is closed.
class HttpDoor : public httplib::Server {
public:
    HttpDoor();
    void Serve();  // call it after binding the port; returns after `stop`
    void LetIn();  // keeps the connection that this thread serves, because its request is valid

private:
    class Threads;
    bool process_and_close_socket(socket_t socket) override;
    void CloseOldestStranger();

    std::mutex mutex_;
    std::list<socket_t> strangers_;  // connections that haven't sent a valid request yet, the oldest first
};
