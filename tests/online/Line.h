#pragma once
#include <httplib.h>

#include <functional>
#include <thread>

#include "engine/net/Http.h"

// A proxy between the client and a service, which can change the service's answers. Runs in threads of its own.
class Line {
public:
    // `asked` is the request that went to the service.
    using Change = std::function<void(const HttpRequest& asked, httplib::Response& reply)>;
    Line(std::string target, Change change) : target_(std::move(target)), change_(std::move(change)) {
        server_.new_task_queue = [] { return new httplib::ThreadPool(64); };
        server_.set_keep_alive_max_count(1u << 30);
        server_.Get(".*", [this](auto& request, auto& reply) { Pass(request, "", reply); });
        server_.Post(".*", [this](auto& request, auto& reply, const httplib::ContentReader& read) {
            std::string body;
            read([&](const char* data, std::size_t size) { return body.append(data, size), true; });
            Pass(request, body, reply);
        });
        port_ = server_.bind_to_any_port("127.0.0.1");
        thread_ = std::thread([this] { server_.listen_after_bind(); });
        while (!server_.is_running()) std::this_thread::yield();
    }
    ~Line() {
        Http::Close();
        server_.stop();
        thread_.join();
    }
    std::string Address() const { return "http://127.0.0.1:" + std::to_string(port_); }

private:
    void Pass(const httplib::Request& request, const std::string& body, httplib::Response& reply) {
        HttpRequest onward{request.method == "GET" ? HttpRequest::Method::Get : HttpRequest::Method::Post,
                           target_ + request.target,
                           {},
                           body};
        for (const char* name : {"Content-Type", "X-Request-Id", "X-Player-Key"})
            if (request.has_header(name)) onward.headers.emplace_back(name, request.get_header_value(name));
        engine::HttpReply answer = Http::SendAndWait(onward);
        reply.status = answer.status;
        reply.set_header("Date", std::string(answer.Header("Date")));
        reply.set_content(answer.body, "application/json");
        change_(onward, reply);
    }

    std::string target_;
    Change change_;
    httplib::Server server_;
    std::thread thread_;
    int port_ = 0;
};
