#pragma once
#include <array>

#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// Its special moves: which one it saves for, and that the opponent is told in time to guard it.
class AISpecials : public AIPart {
public:
    using AIPart::AIPart;

    void PerformSpecialMove(CharacterState specialState);
    bool SpecialMoveConditions();
    void LetGuard();
    void TakeBack();
    void Forget() { told = -Never; }
    bool IsTold() const;
    bool IsDue();

    CharacterState m_objSpstate{};  // that it saves for

private:
    bool HasTold();
    bool isSpecialMovePointsAchieved();
    CharacterState GetSpecialMove();
    CharacterState DrawSpecialMove(std::array<int, 3> weights);
    CharacterState UpdateSpecialStateWrespBattleguage(CharacterState candidate) const;

    double told = -Never;
    bool waitsToTell = false;  // until he can heed it
    float guardableFor = 0;    // seconds since its word
};
