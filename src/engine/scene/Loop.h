#pragma once
#include <functional>

// The order of a frame: posted actions, fixed step, input and widget events, updates, routines and delayed calls, late
// updates, end-of-frame routines, then the memory of what was destroyed.
namespace engine {

// One game frame of 1/60 s. The window runs those that are due; tests run as many as they like.
void Frame();
void RunFrames(int count);

namespace Loop {
void AddInput(std::function<void()> step);    // input and widget events; called each frame until Reset
void AddLast(std::function<void()> step);     // after all updates: layout, tweens that follow, sound
void AfterFrame(std::function<void()> call);  // once, when this frame has wholly ended: the place for a restart
void RequestQuit();
bool IsQuitting();
void Pause(bool paused);  // tells every component that the program went to the background or came back
void Focus(bool focused);
}  // namespace Loop

// Static state with a life registers once how it is put back; Reset runs that after destroying every object. Call Reset
// between frames only: to start over inside the process, and before main returns.
void OnReset(std::function<void()> reset);
void Reset();

}  // namespace engine

namespace Loop = engine::Loop;
