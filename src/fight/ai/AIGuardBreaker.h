#pragma once
#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// The blow that no guard stops, and whom it thinks waits for it.
class AIGuardBreaker : public AIPart {
public:
    using AIPart::AIPart;

    void Begin();
    void Lead();
    void NoteAnswer(CharacterState answer);
    bool IsWaitedFor() const;

    int blowsAwaited = 0;  // its own, since he has struck of himself

private:
    enum class Turbo { Comes, Waits, Feint };
    Turbo Draw();
    void TellToStrikeFirst() const;
    void EndFeint();
    float Charge();

    Turbo kind = Turbo::Comes, next = Turbo::Comes;
    double waitsTill = 0;
    int awaited = 0;             // that were held back, since he has struck of himself
    float struckFirstAfter = 0;  // seconds from the beginning of its last one; 0: never
};
