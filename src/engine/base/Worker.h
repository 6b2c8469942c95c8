#pragma once
#include <functional>

// Runs work on other threads. The program waits for running work before it ends, so the work must end by itself.
namespace engine::Worker {

void Run(std::function<void()> work);  // errors are logged
void Wait();
void Wait(double mostSeconds);

}  // namespace engine::Worker

namespace Worker = engine::Worker;
