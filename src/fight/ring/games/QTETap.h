#pragma once
#include "fight/ring/games/QTEGame.h"

// A held player is hit again and again. Each tap protects the player's robot a little, and the protection wears off.
class QTETap : public QTEGame {
public:
    QTETap(float seconds);

    void Step(float seconds) override;
    void Tap() override;

    float Value() const { return value_ / Most; }  // protection, from 0 to 1
    float DamageFactor() const;                    // factor on the damage of the blows
    int taken = 0;

private:
    static constexpr float Most = 100;
    float value_ = 0, sinceTap_ = 0, left_ = 0;
};
