#include "fight/ring/games/QTEMeter.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "fight/ring/RingTuning.h"

namespace {
constexpr float CountOutSpeed = 1.1f;
}  // namespace

void QTEMeter::PlaceZone() { zone_ = Random::Game.Range(0.5f, 0.95f - size_ - good_); }

// The first of three counts is the easiest if the player pins, and the hardest if the player is pinned.
QTEMeter QTEMeter::OfPin(int count, float health, bool isPlayerPinned, int playerLevel) {
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    float fastest = n.PIN_METER_SPEED_MAX, smallest = n.PIN_ZONE_SIZE_MIN;
    if (float share = float(playerLevel) / n.PIN_PLAYER_EARLY_LVL; share <= 1) {
        float early = std::lerp(n.PIN_PLAYER_EARLY_MIN, n.PIN_PLAYER_EARLY_MAX, share);
        fastest = std::lerp(n.PIN_METER_SPEED_MIN, fastest, early);
        smallest = std::lerp(n.PIN_ZONE_SIZE_MAX, smallest, early);
    }
    float strength = std::clamp(health, n.PIN_HEALTH_PERCENT_MIN, n.PIN_HEALTH_PERCENT_MAX) / n.PIN_HEALTH_PERCENT_MAX;
    float hard = isPlayerPinned ? 1 - strength : strength;
    float ease = float(isPlayerPinned ? count : 2 - count);

    QTEMeter meter(EventType::PIN, isPlayerPinned);
    meter.speed_ = std::lerp(n.PIN_METER_SPEED_MIN, fastest, hard) -
                   n.PIN_COUNT_SPEED_DECREASE * ease * Random::Game.Range(n.PIN_COUNT_SPEED_DECREASE_VAR, 1.0f);
    meter.size_ = std::lerp(n.PIN_ZONE_SIZE_MAX, smallest, hard) +
                  n.PIN_COUNT_ZONE_INCREASE * ease * Random::Game.Range(n.PIN_COUNT_ZONE_INCREASE_VAR, 1.0f);
    meter.PlaceZone();
    return meter;
}

QTEMeter QTEMeter::OfCountOut(bool isPlayerPinned) {
    QTEMeter meter(EventType::PIN_FORCE_END, isPlayerPinned);
    meter.speed_ = CountOutSpeed;
    return meter;
}

QTEMeter QTEMeter::OfDamageBar(float seconds, float better, bool isPlayerHeld) {
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    float most = better > 0 ? n.QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MAX : n.QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_MIN;
    float share = std::clamp(std::abs(better) / n.QTE_DAMAGE_BAR_RATING_DIFF_MAX, 0.0f, 1.0f);
    QTEMeter meter(EventType::DAMAGE_BAR, isPlayerHeld);
    meter.speed_ = 1 / std::max(seconds, 0.1f);
    meter.size_ = std::lerp(n.QTE_DAMAGE_BAR_ZONE_PRIMARY_SIZE_BASE, most, share) / 100;
    meter.good_ = meter.size_ * n.QTE_DAMAGE_BAR_ZONE_SEC_SIZE_FACTOR;
    meter.PlaceZone();
    return meter;
}

void QTEMeter::Step(float seconds) {
    if (isOver_) return;
    seen_ = marker_;
    marker_ = std::min(1.0f, marker_ + speed_ * seconds);
    if (marker_ < 1) return;
    isOver_ = true;
    result_ = HasZone() ? EventResult::FAIL : EventResult::CRITICAL;
}

void QTEMeter::Tap() {
    bool isMeantForBefore = marker_ < std::min(FirstMoment * speed_, zone_ - size_);
    if (isOver_ || isMeantForBefore || !HasZone()) return;
    isOver_ = true;
    // Counts the marker as the player saw it, unless it was still just before the zone.
    if (seen_ > zone_ - size_ / 2) marker_ = seen_;
    float beside = marker_ - zone_;
    bool isPerfect = std::abs(beside) < size_ / 2;
    bool isGood = beside >= size_ / 2 && beside < size_ / 2 + good_;
    if (isPerfect && type == EventType::PIN)  // shows clearly that the marker has met the zone
        marker_ = std::clamp(marker_, zone_ - size_ / 4, zone_ + size_ / 4);
    result_ = isPerfect ? EventResult::CRITICAL : isGood ? EventResult::SUCCESS : EventResult::FAIL;
}

float QTEMeter::DamageFactor() const {
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    int percent = result_ == EventResult::CRITICAL  ? n.QTE_DAMAGE_BAR_DAMAGE_PERCENT_PRIMARY
                  : result_ == EventResult::SUCCESS ? n.QTE_DAMAGE_BAR_DAMAGE_PERCENT_SECONDARY
                                                    : 0;
    return 1 + float(isPlayerHeld ? -percent : percent) / 100;
}
