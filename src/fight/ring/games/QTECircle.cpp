#include "fight/ring/games/QTECircle.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/ring/RingTuning.h"

namespace {

using N = GAMEPLAY_VARIABLES;
constexpr float FullRadius = 0.5f;
constexpr float FirstRest = 0.9f;  // seconds in which a player may still press the keys of the fight
constexpr float Quiet = 0.6f;      // seconds without a tap, before the first ring
constexpr float Eager = 0.045f;    // seconds; to the eye, two rings meet just before their edges touch

struct Pace {
    int N::*count;
    float N::*slowest, N::*fastest, N::*faster, N::*longestPause, N::*shortestPause, N::*shorter, N::*nearest,
        N::*farthest;
};
constexpr Pace Hold{&N::CIRCLE_COUNT,          &N::CIRCLE_TIME_MAX,       &N::CIRCLE_TIME_MIN,
                    &N::CIRCLE_TIME_INC,       &N::CIRCLE_TIME_DELAY_MAX, &N::CIRCLE_TIME_DELAY_MIN,
                    &N::CIRCLE_TIME_DELAY_INC, &N::CIRCLE_TARGET_MIN,     &N::CIRCLE_TARGET_MAX};
constexpr Pace Ladder{
    &N::CIRCLE_COUNT_LADDER,          &N::CIRCLE_TIME_MAX_LADDER,       &N::CIRCLE_TIME_MIN_LADDER,
    &N::CIRCLE_TIME_INC_LADDER,       &N::CIRCLE_TIME_DELAY_MAX_LADDER, &N::CIRCLE_TIME_DELAY_MIN_LADDER,
    &N::CIRCLE_TIME_DELAY_INC_LADDER, &N::CIRCLE_TARGET_MIN_LADDER,     &N::CIRCLE_TARGET_MAX_LADDER};

const Pace& PaceOf(QTEGame::EventType type) { return type == QTEGame::EventType::LADDER_OFFENSE ? Ladder : Hold; }

}  // namespace

QTECircle::QTECircle(EventType type) : QTEGame(type, false) {
    const Pace& pace = PaceOf(type);
    most_ = RingNumbers().*pace.count;
    ringTime_ = RingNumbers().*pace.slowest, pause_ = RingNumbers().*pace.longestPause;
    NextRing();
    rest_ = FirstRest;
}

QTECircle QTECircle::OfLadder(float otherHealth) {
    // Factors on the usual number of rings, against an opponent without health and with full health.
    constexpr float Weak = 0.25f, Fresh = 1.7f;
    QTECircle rings(EventType::LADDER_OFFENSE);
    rings.most_ = std::max(1, int(std::lround(float(rings.most_) * std::lerp(Weak, Fresh, otherHealth))));
    return rings;
}

float QTECircle::Threshold() { return RingNumbers().CIRCLE_TARGET_THRESHOLD; }
float QTECircle::Radius() const { return FullRadius * std::clamp(left_ / ringTime_, 0.0f, 1.0f); }
float QTECircle::Speed() const { return FullRadius / ringTime_; }

void QTECircle::NextRing() {
    const Pace& pace = PaceOf(type);
    left_ = ringTime_, rest_ = pause_;
    target_ =
        std::lerp(FullRadius, 0.0f, Random::Game.Range(RingNumbers().*pace.nearest, RingNumbers().*pace.farthest));
}

void QTECircle::Step(float seconds) {
    if (isOver_) return;
    seen_ = Radius();
    if (rest_ > 0) rest_ -= seconds;
    else if ((left_ -= seconds) <= 0) isOver_ = true;
}

// The first ring waits while the player still hammers the key, but not for ever.
void QTECircle::WaitForQuietKeys() {
    if (taps_ > 0) return;
    float more = std::clamp(Quiet - rest_, 0.0f, patience_);
    rest_ += more, patience_ -= more;
}

void QTECircle::Tap() {
    if (isOver_) return;
    if (IsResting()) return WaitForQuietKeys();
    ++taps_, tappedAt_ = IsPast() ? seen_ : Radius();
    if (IsBelow(tappedAt_) || tappedAt_ > target_ + Threshold() + Line + Eager * Speed()) {
        isOver_ = true;
        return;
    }
    const Pace& pace = PaceOf(type);
    const float rest = pause_;
    ringTime_ = std::max(RingNumbers().*pace.fastest, ringTime_ - RingNumbers().*pace.faster);
    pause_ = std::max(RingNumbers().*pace.shortestPause, pause_ - RingNumbers().*pace.shorter);
    isOver_ = ++hits_ >= most_;
    if (!isOver_) NextRing(), rest_ = rest;
}
