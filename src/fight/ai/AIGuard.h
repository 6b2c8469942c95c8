#pragma once
#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// When it guards itself, and for how long: nobody hides behind a guard.
class AIGuard : public AIPart {
public:
    using AIPart::AIPart;
    static constexpr float StaysOpen = 0.55f;  // seconds, after one

    void Watch();
    void End(CharacterState next);
    void MayDecide();  // to guard, before any blow has begun
    bool MayGuard() const;
    static bool IsTaught();  // the lesson is about guards

    // He is told how to break it, and finds it up for that.
    void TellHowToBreak();
    bool TellsHowToBreak() const;
    bool MayTrust();
    bool IsTrusted() const;

    double decided = Never;
    double risesFrom = 0;      // not before that
    int blowsStopped = 0;      // one after the other, until he is told how to break it
    bool trustsItNow = false;  // against the blow of this moment

private:
    void Leave();

    float upFor = 0, loweredFor = 0;  // with nobody striking
    double trustedTill = -Never;
};
