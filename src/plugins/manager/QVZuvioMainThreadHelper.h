#pragma once
#include <functional>

#include "engine/base/MainThread.h"

// Work from other threads that has to end on the main one: runs in the order of its arrival, at the start of a frame.
class QVZuvioMainThreadHelper {
public:
    static void ExecuteActionOnMainThread(std::function<void()> action) { engine::MainThread::Post(std::move(action)); }
};
