#pragma once
#include "fight/ring/games/QTEGame.h"

// Somebody hits the player, who is held, one blow after another. Each tap hardens him against it, and he softens again
// when he rests.
class QTETap : public QTEGame {
public:
    QTETap(float seconds);

    void Step(float seconds) override;
    void Tap() override;

    float Value() const { return value_ / Most; }  // how hard he is, from 0 to 1
    float DamageFactor() const;                    // of the blows that he takes
    int taken = 0;                                 // of them

private:
    static constexpr float Most = 100;
    float value_ = 0, sinceTap_ = 0, left_ = 0;
};
