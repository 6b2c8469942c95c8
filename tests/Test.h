#pragma once
#include <gtest/gtest.h>

#include <string>
#include <string_view>

#include "engine/base/Event.h"

// Announces an error whose log text contains `partOfText`. Errors that a test hasn't announced make it fail. Otherwise
// broken code could go unnoticed, because the engine catches exceptions and only logs them.
void ExpectError(std::string_view partOfText);  // the test also fails if the error isn't logged
void AllowErrors(std::string_view partOfText);  // errors with this text may be logged, but needn't be

// The folder for the files of this test suite.
const std::string& TestFolder();

// Runs game frames until the condition is true. Returns false if it still isn't after `gameSeconds`.
template <class F>
bool RunUntil(F condition, float gameSeconds);

// Calls `start`, and runs game frames until the event is raised. Returns false if that takes more than 20 seconds of
// game time.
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
