/*
 * Advances game time by a constant step per frame, however long the frame really took.
 * `BeginFrame` moves both clocks, and `Delta` gives the fixed step's length between
 * `BeginFixedStep` and `EndFixedStep`. `Wall` and `SinceBoot` read system clocks instead.
 */
#include "engine/scene/Time.h"

#include <chrono>
#include <ctime>

namespace engine::Time {
namespace {

struct Clock {
    double now = 0, unscaled = 0;
    float scale = 1, frameDelta = FrameSeconds;
    std::uint64_t frames = 0;
    bool fixed = false;
} clock;

const auto programStart = std::chrono::steady_clock::now();

}  // namespace

double Now() { return clock.now; }
float Delta() { return clock.fixed ? FrameSeconds * clock.scale : clock.frameDelta; }
double Unscaled() { return clock.unscaled; }
float UnscaledDelta() { return FrameSeconds; }
std::uint64_t FrameCount() { return clock.frames; }
float Scale() { return clock.scale; }
void SetScale(float scale) { clock.scale = scale < 0 ? 0 : scale; }
double Wall() { return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count(); }
double SinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

void detail::BeginFrame() {
    // Stored once per frame, so a `SetScale` in the middle of a frame changes `Delta` from the
    // next frame on. A scale of 0.5 gives 1/120 s.
    clock.frameDelta = FrameSeconds * clock.scale;
    clock.now += clock.frameDelta;
    clock.unscaled += FrameSeconds;
    ++clock.frames;
}
void detail::BeginFixedStep() { clock.fixed = true; }
void detail::EndFixedStep() { clock.fixed = false; }
void detail::Reset() { clock = {}; }

}  // namespace engine::Time
