#pragma once
#include <array>

#include "fight/ai/AIPart.h"

enum class CharacterState : int;

// The AI's special moves: which one it saves energy for, and how it announces them.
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

    CharacterState m_objSpstate{};

private:
    bool HasTold();
    bool isSpecialMovePointsAchieved();
    CharacterState GetSpecialMove();
    CharacterState DrawSpecialMove(std::array<int, 3> weights);
    CharacterState UpdateSpecialStateWrespBattleguage(CharacterState candidate) const;

    double told = -Never;
    bool waitsToTell = false;
    // Seconds since the announcement in which the opponent could guard. See `LetGuard`.
    float guardableFor = 0;
};
