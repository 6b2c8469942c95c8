#pragma once
#include <functional>

// Game state, events and references belong to the main thread. Workers take copies and answer through Post.
namespace engine::MainThread {

void Post(std::function<void()> action);  // from any thread; runs at the start of a later frame
void Drain();                             // runs what was posted until now; one that throws costs only itself
bool IsCurrent();

}  // namespace engine::MainThread

namespace MainThread = engine::MainThread;
