#include "fight/ring/games/QTETap.h"

#include <algorithm>

namespace {
// Six taps a second give the best protection after two seconds.
constexpr float PerTap = 9, SoftensAfter = 0.5f, SoftensBy = 30;  // `SoftensBy` is for each second
constexpr float Hardest = 0.5f;  // share of the damage that the best protection lets through
}  // namespace

QTETap::QTETap(float seconds) : QTEGame(EventType::SUBMISSION_TAP, true), left_(seconds) {}

void QTETap::Tap() { value_ = std::min(Most, value_ + PerTap), sinceTap_ = 0; }

void QTETap::Step(float seconds) {
    if ((sinceTap_ += seconds) > SoftensAfter) value_ = std::max(0.0f, value_ - SoftensBy * seconds);
    isOver_ = (left_ -= seconds) <= 0;
}

float QTETap::DamageFactor() const { return std::lerp(1.0f, Hardest, Value()); }
