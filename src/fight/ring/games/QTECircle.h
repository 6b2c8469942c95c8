#pragma once
#include "fight/ring/games/QTEGame.h"

// A ring shrinks towards another one. A tap at the moment when they meet is a hit. The first miss ends the mini-game.
class QTECircle : public QTEGame {
public:
    explicit QTECircle(EventType type);  // LADDER_OFFENSE or SUBMISSION_TAP
    // `otherHealth` is from 0 to 1: the more health the opponent has, the more rings there are.
    static QTECircle OfLadder(float otherHealth);

    void Step(float seconds) override;
    void Tap() override;

    float Radius() const;  // of the shrinking ring; this and the target's are from 0 to 0.5
    float Target() const { return target_; }
    float Speed() const;  // how much the radius shrinks in a second
    int Hits() const { return hits_; }
    int Most() const { return most_; }
    int Taps() const { return taps_; }
    float TappedAt() const { return tappedAt_; }
    bool IsPast() const { return IsBelow(Radius()); }
    bool IsDone() const { return hits_ >= most_; }
    bool IsResting() const { return rest_ > 0; }
    static float Threshold();  // how far from the target a tap still counts

private:
    void NextRing();
    void WaitForQuietKeys();
    bool IsBelow(float radius) const { return radius < target_ - Threshold() - Line; }

    // Radius that is added to `Threshold`, because rings whose edges touch have met.
    static constexpr float Line = 0.002f;

    int hits_ = 0, most_ = 0, taps_ = 0;
    float tappedAt_ = 0, patience_ = 2;
    float ringTime_ = 1, pause_ = 0, left_ = 1, rest_ = 0, target_ = 0;
    float seen_ = 0;  // the radius in the last frame, which the player saw when pressing the key
};
