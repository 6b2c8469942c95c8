#pragma once
#include "fight/ring/games/QTEGame.h"

// A marker runs along a bar once, and a tap stops it: in the zone it counts. The counts of a pin, and the bar that
// makes a throw stronger, or the defence against it.
class QTEMeter : public QTEGame {
public:
    // One count of a pin. `health`: the pinned robot's, from 0 to 1; a player below level 10 has it easier.
    static QTEMeter OfPin(int count, float health, bool isPlayerPinned, int playerLevel);
    // A beaten robot is counted out: the hand comes down by itself.
    static QTEMeter OfCountOut(bool isPlayerPinned);
    // `better`: by how much the player's robot is rated above the other one.
    static QTEMeter OfDamageBar(float seconds, float better, bool isPlayerHeld);

    void Step(float seconds) override;
    void Tap() override;

    EventResult Result() const { return result_; }
    bool IsHit() const { return result_ == EventResult::CRITICAL || result_ == EventResult::SUCCESS; }
    float DamageFactor() const;  // of a damage bar, for the move that follows

    // All as shares of the bar. The good zone lies right of the perfect one.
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
    float seen_ = 0;                           // the marker a frame ago, in the picture at which a key was pressed
    float zone_ = 0.5f, size_ = 1, good_ = 0;  // the perfect zone's middle
    EventResult result_ = EventResult::NULL_;
};
