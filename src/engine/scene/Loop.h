#pragma once
#include <functional>

// A frame runs in this order: posted actions, fixed step (unless the time scale is 0), input and widget events,
// updates, delayed calls and routines, late updates, the steps of `Loop::AddLast`, end-of-frame routines. Then the
// memory of destroyed objects is freed.
namespace engine {

// Runs one game frame of 1/60 s.
void Frame();
void RunFrames(int count);

namespace Loop {
void AddInput(std::function<void()> step);  // called in each frame until `Reset`
void AddLast(std::function<void()> step);
// Called once, after the current frame has ended completely. A restart of the game belongs here.
void AfterFrame(std::function<void()> call);
void RequestQuit();
bool IsQuitting();
void Pause(bool paused);  // tells all active objects that the window was minimised or is back
void Focus(bool focused);
}  // namespace Loop

// `Reset` destroys every object, then calls the functions registered with `OnReset`, which put back static state. Use
// it between frames only.
void OnReset(std::function<void()> reset);
void Reset();

}  // namespace engine

namespace Loop = engine::Loop;
