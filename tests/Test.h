#pragma once
#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "engine/base/Event.h"

// A test fails on every error that is logged while it runs and that it did not announce: the barriers of the engine
// would hide broken code otherwise.
void ExpectError(std::string_view partOfText);  // one or more such lines are to come in this test, else it fails
void AllowErrors(std::string_view partOfText);  // may come

// This suite's own folder for files, empty at its start.
const std::string& TestFolder();

// Runs game frames until the condition holds; false after that many seconds of game time.
template <class F>
bool RunUntil(F condition, float gameSeconds);

// Starts something and runs until that event comes.
template <class... Args, class Start>
bool Comes(engine::Event<Args...>& event, Start start);

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

template <class F>
bool RunUntil(F condition, float gameSeconds) {
    for (int left = int(gameSeconds / engine::Time::FrameSeconds) + 1; left > 0; --left) {
        if (condition()) return true;
        engine::Frame();
    }
    return condition();
}

template <class... Args, class Start>
bool Comes(engine::Event<Args...>& event, Start start) {
    struct Listener : engine::Tracked {
        ~Listener() { ExpireMark(); }
    } listener;
    bool came = false;
    event.Add(&listener, [&](Args...) { came = true; });
    start();
    return RunUntil([&] { return came; }, 20);
}
