#pragma once
#include <cstdint>

// The game's time. It moves only with game frames, so that a fight shown and a fight headless are the same fight.
// Inside a fixed step Delta() is the fixed step.
namespace engine::Time {

inline constexpr float FrameSeconds = 1.0f / 60.0f;

double Now();       // scaled seconds since the start
float Delta();      // scaled length of this frame or fixed step
double Unscaled();  // seconds since the start, whatever the scale
float UnscaledDelta();
std::uint64_t FrameCount();
float Scale();
void SetScale(float scale);  // 0 pauses: frames go on, fixed steps and scaled waits stand
double Wall();               // real seconds since the program's start: for logs, deadlines and measuring only
double SinceBoot();          // the machine's: these go on while it sleeps

namespace detail {
void BeginFrame();
void BeginFixedStep();
void EndFixedStep();
void Reset();
}  // namespace detail

}  // namespace engine::Time

namespace Time = engine::Time;
