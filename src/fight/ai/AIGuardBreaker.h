#pragma once
#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// The AI's guard breaker, an attack that no guard stops (`PowerfulTurbo`). The AI varies it against an opponent that
// only waits.
class AIGuardBreaker : public AIPart {
public:
    using AIPart::AIPart;

    void Begin();
    void Lead();
    void NoteAnswer(CharacterState answer);
    bool IsWaitedFor() const;

    // Attacks that the AI began while the opponent could act, since the opponent last attacked first.
    int blowsAwaited = 0;

private:
    enum class Turbo { Comes, Waits, Feint };
    Turbo Draw();
    void TellToStrikeFirst() const;
    void LetGo();
    void FollowBlindLeap();
    void EndFeint();
    float Charge();

    Turbo kind = Turbo::Comes, next = Turbo::Comes;
    double waitsTill = 0;
    double jumpSeenAt = -Never;    // time from which the opponent can have seen the jump of a delayed guard breaker
    bool hasLeaptBlindly = false;  // the opponent's latest leap back began before `jumpSeenAt`
    // How many delayed guard breakers of the AI have reached their jump since the opponent last attacked first. Up to a
    // limit, each makes the next one hurt more.
    int awaited = 0;
    // Seconds after the start of the AI's guard breaker at which the opponent last struck first; 0 if it never has.
    float struckFirstAfter = 0;
};
