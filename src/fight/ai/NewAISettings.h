#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/base/Result.h"
#include "fight/ai/Decision.h"

// One set of the AI's tables and timings. `NewAIController::GetProbableRowIndex` explains the rows of
// `AggressiveDecisions` and `DefensiveDecisions`.
class NewAISettings {
public:
    static constexpr int MAX_MAJOR_PROBABLE_CHOICE = 150, MAX_COUNTER_ATTACK_CHOICES = 165, MAX_SMART_LEVEL = 5;
    static constexpr int MAX_ATTACT_MOVES = 10, MAX_COUNTER_MOVES = 11;

    std::string aiDataFile;
    float MinRange = 1.5f;
    float AIUpdateStepSecs = 0.2f;
    glm::vec2 MoveAwayHoldMinMax{0.5f, 0.7f};  // seconds for which the AI walks back: x, and up to y more
    glm::vec2 ShowAggressivenessAfterMinMax{3, 5};
    std::vector<Decision> AggressiveDecisions, DefensiveDecisions, CorneredCounterDecisions;
    std::vector<Decision> AttackChoicesLP_HP_HPFar, AttackChoicesCounterMove;
    std::vector<Decision> LPComboAttackChoices, HPComboAttackChoices;
    std::array<float, 5> RipOffProbabilities{};  // percent, by eRipOffLevel
    // Weights of the three special moves; only the first row is used.
    std::array<std::array<std::int16_t, 3>, 5> SpMovePobabilities{};

    // Both Read functions return an error if the text is faulty, and change nothing then.
    Result<void> ReadAIDatafromFile();
    void Seed(unsigned seed);
    Result<void> ReadSPMoveProbabilites(std::string_view text);
};
