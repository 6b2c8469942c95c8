#pragma once
#include "fight/ring/games/QTEGame.h"

// A marker runs along a bar once, and a tap stops it. The tap counts if the marker is in the zone.
class QTEMeter : public QTEGame {
public:
    // One count of a pin. `health` is that of the pinned robot, from 0 to 1.
    static QTEMeter OfPin(int count, float health, bool isPlayerPinned, int playerLevel);
    // Counts out a robot without health. The marker runs by itself, without a zone.
    static QTEMeter OfCountOut(bool isPlayerPinned);
    // `better`: how much higher the player's robot is rated than the other one.
    static QTEMeter OfDamageBar(float seconds, float better, bool isPlayerHeld);

    void Step(float seconds) override;
    void Tap() override;

    EventResult Result() const { return result_; }
    bool IsHit() const { return result_ == EventResult::CRITICAL || result_ == EventResult::SUCCESS; }
    float DamageFactor() const;  // factor on the damage of the throw that follows this mini-game

    // Shares of the bar. The good zone lies right of the perfect one.
    float Marker() const { return marker_; }
    float Zone() const { return zone_; }
    float ZoneSize() const { return size_; }
    float GoodSize() const { return good_; }
    float Speed() const { return speed_; }
    bool HasZone() const { return size_ < 1; }

private:
    using QTEGame::QTEGame;
    void PlaceZone();

    float marker_ = 0, speed_ = 1;
    float seen_ = 0;  // the marker in the last frame, which the player saw when pressing the key
    float zone_ = 0.5f, size_ = 1, good_ = 0;  // middle and size of the perfect zone, size of the good one
    EventResult result_ = EventResult::NULL_;
};
