#pragma once
#include <httplib.h>

#include <future>
#include <list>
#include <mutex>

// A web server with a thread for each connection. If there are too many connections, it closes the oldest one without a
// valid request, or else the one whose last request is the longest ago. A game then connects anew, so nobody can keep
// the others out.
class HttpDoor : public httplib::Server {
public:
    HttpDoor();
    void Serve();  // call it after binding the port; returns after `stop`
    void LetIn();  // notes that the connection which this thread serves has sent a valid request

private:
    class Threads;
    bool process_and_close_socket(socket_t socket) override;
    void CloseOldest();
    void Forget(socket_t socket);

    std::mutex mutex_;
    std::list<socket_t> strangers_;  // connections that haven't sent a valid request yet, the oldest first
    std::list<socket_t> known_;      // all others; the one whose last request is the longest ago comes first
};
