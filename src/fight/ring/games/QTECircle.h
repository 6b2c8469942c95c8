#pragma once
#include "fight/ring/games/QTEGame.h"

// A ring shrinks towards another one, and a tap when the two meet is a blow. Each one comes faster; a tap beside it
// ends the game.
class QTECircle : public QTEGame {
public:
    explicit QTECircle(EventType type);            // LADDER_OFFENSE, or SUBMISSION_TAP
    static QTECircle OfLadder(float otherHealth);  // from 0 to 1: the more he has, the longer he holds on

    void Step(float seconds) override;
    void Tap() override;

    float Radius() const;  // both from 0 to 0.5
    float Target() const { return target_; }
    float Speed() const;  // of the radius
    int Hits() const { return hits_; }
    int Most() const { return most_; }
    int Taps() const { return taps_; }
    float TappedAt() const { return tappedAt_; }  // the radius of the last one
    bool IsPast() const { return IsBelow(Radius()); }
    bool IsDone() const { return hits_ >= most_; }  // all of them were met
    bool IsResting() const { return rest_ > 0; }    // until the next ring
    static float Threshold();                       // how far beside still counts

private:
    void NextRing();
    void WaitForQuietKeys();
    bool IsBelow(float radius) const { return radius < target_ - Threshold() - Line; }

    static constexpr float Line = 0.002f;  // rings whose edges touch have met

    int hits_ = 0, most_ = 0, taps_ = 0;
    float tappedAt_ = 0, patience_ = 2;  // seconds
    float ringTime_ = 1, pause_ = 0, left_ = 1, rest_ = 0, target_ = 0;
    float seen_ = 0;  // the radius of a frame ago, in the picture at which a key was pressed
};
