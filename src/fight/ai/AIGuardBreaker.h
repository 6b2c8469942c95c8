#pragma once
#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// The AI's guard breaker, an attack that no guard stops (`PowerfulTurbo`). It comes in variants against an opponent
// that only waits for it.
class AIGuardBreaker : public AIPart {
public:
    using AIPart::AIPart;

    void Begin();
    void Lead();
    void NoteAnswer(CharacterState answer);
    bool IsWaitedFor() const;

    int blowsAwaited = 0;  // attacks of the AI on a free opponent, since the opponent last attacked by itself

private:
    enum class Turbo { Comes, Waits, Feint };
    Turbo Draw();
    void TellToStrikeFirst() const;
    void EndFeint();
    float Charge();

    Turbo kind = Turbo::Comes, next = Turbo::Comes;
    double waitsTill = 0;
    int awaited = 0;             // delayed guard breakers since the opponent last attacked by itself
    float struckFirstAfter = 0;  // seconds after which the opponent struck at the last guard breaker; 0 if it never did
};
