#pragma once
#include <functional>

// Game state, events and references belong to the main thread. Other threads work on copies.
namespace engine::MainThread {

void Post(std::function<void()> action);  // callable on any thread; runs at the start of a later frame
void Drain();

}  // namespace engine::MainThread

namespace MainThread = engine::MainThread;
