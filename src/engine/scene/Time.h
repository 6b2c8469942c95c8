#pragma once
#include <cstdint>

// The game's time advances only with game frames.
namespace engine::Time {

inline constexpr float FrameSeconds = 1.0f / 60.0f;

double Now();
float Delta();  // scaled length of this frame or fixed step
double Unscaled();
float UnscaledDelta();
std::uint64_t FrameCount();
float Scale();
// 0 pauses the game: frames still run, but fixed steps and waits in scaled time stop.
void SetScale(float scale);
double Wall();       // real seconds since the program's start
double SinceBoot();  // real seconds since the machine's start, including the time it slept

namespace detail {
void BeginFrame();
void BeginFixedStep();
void EndFixedStep();
void Reset();
}  // namespace detail

}  // namespace engine::Time

namespace Time = engine::Time;
