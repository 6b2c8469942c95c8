#pragma once
#include <functional>

// Work beside the main thread: it gets copies and answers through MainThread::Post. What still runs when the program
// ends is waited for, so it has to end by itself.
namespace engine::Worker {

void Run(std::function<void()> work);  // an error in it is logged
void Wait();                           // until all work given so far is done
void Wait(double mostSeconds);

}  // namespace engine::Worker

namespace Worker = engine::Worker;
