#pragma once
#include <atomic>
#include <random>

#include "Line.h"

// A connection to a service. On average it spoils 5 of `outOf` answers: it delays, cuts or loses them, or sends the
// request a second time.
struct BadLine {
    BadLine(std::string target, std::uint32_t seed, unsigned outOf)
        : line(std::move(target), [=, this](auto& asked, auto& reply) {
              Spoil(std::mt19937(seed * 10000 + count++)() % outOf, asked, reply);
          }) {}
    void Spoil(unsigned fault, const HttpRequest& asked, httplib::Response& reply) {
        if (fault >= 5) return;
        ++faults;
        // Sends the request a second time, and returns that answer.
        if (fault == 0) reply.body = Http::SendAndWait(asked).body;
        if (fault == 1) std::this_thread::sleep_for(std::chrono::milliseconds(1200));
        // Sends half of the text as if it was the whole answer, so that it is no valid JSON.
        if (fault == 2) reply.body.resize(reply.body.size() / 2);
        if (fault < 3) return;
        // The connection breaks: nothing arrives, or half of the answer.
        std::string answer = std::exchange(reply.body, {});
        std::size_t sent = fault == 3 ? 0 : answer.size() / 2;
        reply.set_content_provider(answer.size(), "application/json",
                                   [=](std::size_t offset, std::size_t, httplib::DataSink& sink) {
                                       if (offset >= sent) return false;
                                       return sink.write(answer.data() + offset, sent - offset);
                                   });
    }
    std::atomic<std::uint32_t> count = 0;
    std::atomic<int> faults = 0;
    Line line;
};
