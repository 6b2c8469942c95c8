#pragma once
#include <functional>

// A frame runs in this order: posted actions, fixed step (unless the time scale is 0), input and widget events,
// updates, delayed calls and routines, late updates, the steps of `Loop::AddLast`, end-of-frame routines. Then the
// memory of destroyed objects is freed.
namespace engine {

// Runs one game frame of 1/60 s. The window runs as many as real time asks for, tests as many as they like.
void Frame();
void RunFrames(int count);

namespace Loop {
void AddInput(std::function<void()> step);  // input and widget events; called in each frame until `Reset`
void AddLast(std::function<void()> step);   // runs a step after all updates, for layout, animations and sound
// Called once, after the current frame has ended completely. A restart of the game belongs here.
void AfterFrame(std::function<void()> call);
void RequestQuit();
bool IsQuitting();
void Pause(bool paused);  // tells all active objects that the program goes to the background or comes back
void Focus(bool focused);
}  // namespace Loop

// `Reset` puts the whole program back to its start: it destroys every object, then calls the functions registered with
// `OnReset`, which put back static state. Use it between frames only, to restart the game within the process, and at
// the end of main.
void OnReset(std::function<void()> reset);
void Reset();

}  // namespace engine

namespace Loop = engine::Loop;
