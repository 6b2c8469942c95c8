#pragma once
#include <chrono>
#include <thread>

#include "Test.h"
#include "online/backend/Ask.h"

// Makes a call to the service as if another device had sent it: this game doesn't take over the answer.
template <class Call>
struct Elsewhere : Call {
    void Keep() const;
};

// Sends a call to the service, and runs the game until the answer is there. Gives up after 20 seconds of game time.
template <class Call>
ServiceAnswer<typename Call::Reply> Asked(const Call& call, const std::string& id = "") {
    struct Asker : engine::Tracked {
        ~Asker() { ExpireMark(); }
    } asker;
    std::optional<ServiceAnswer<typename Call::Reply>> heard;
    AskService(call, {&asker, [&](auto& answer) { heard = answer; }}, id);
    EXPECT_TRUE(RunUntil([&] { return heard.has_value(); }, 20));
    return heard ? *heard : OBException{OBException::ServerError, "nobody answered"};
}

// Runs frames until the condition is true, and gives up after 10,000 frames. Waits a millisecond after each frame,
// because the chat answers in real time, however fast the frames are.
template <class F>
bool Soon(F condition) {
    for (int i = 0; i < 10000; ++i) {
        if (condition()) return true;
        engine::Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return false;
}
