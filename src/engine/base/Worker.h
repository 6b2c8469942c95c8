#pragma once
#include <functional>

// Runs work on other threads. Give it copies of the data; it sends its results by `MainThread::Post`. The program waits
// for running work before it ends, so the work must end by itself.
namespace engine::Worker {

void Run(std::function<void()> work);  // errors are logged
void Wait();                           // waits until all work is done
void Wait(double mostSeconds);

}  // namespace engine::Worker

namespace Worker = engine::Worker;
