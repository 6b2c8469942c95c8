#pragma once
#include <functional>

// Game state, events and references belong to the main thread. Other threads work on copies and send results by `Post`.
namespace engine::MainThread {

void Post(std::function<void()> action);  // callable on any thread; runs at the start of a later frame
// Runs everything posted so far. If one action throws, the others still run.
void Drain();

}  // namespace engine::MainThread

namespace MainThread = engine::MainThread;
