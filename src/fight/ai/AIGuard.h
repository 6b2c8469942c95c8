#pragma once
#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// Decides when the AI guards, and for how long.
class AIGuard : public AIPart {
public:
    using AIPart::AIPart;
    // Seconds from the moment in which the AI lowers its guard until `risesFrom`.
    static constexpr float StaysOpen = 0.55f;

    void Watch();
    void End(CharacterState next);
    void MayDecide();
    bool MayGuard() const;
    static bool IsTaught();

    void TellHowToBreak();
    bool TellsHowToBreak() const;
    bool MayTrust();
    bool IsTrusted() const;

    double decided = Never;
    double risesFrom = 0;  // `Block()` doesn't raise the guard before this time
    int blowsStopped = 0;  // attacks guarded in a row since the screen last told how to break the AI's guard
    bool trustsItNow = false;

private:
    void Leave();

    float upFor = 0, loweredFor = 0;
    double trustedTill = -Never;
};
