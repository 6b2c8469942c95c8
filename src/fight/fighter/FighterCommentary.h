#pragma once
#include <array>
#include <set>
#include <vector>

enum class CharacterState : int;

// What the commentators count of one fighter.
struct FighterCommentary {
    std::vector<CharacterState> m_eCharacterMoveSequenceList;             // blows landed in a row
    std::vector<CharacterState> m_eT2TWeakNessCharacterMoveSequenceList;  // the opponent's, taken in a row
    int SucessFullBlockCount = 0, T2T_Hands_Up_CurrentHitCounter = 0;
    // Blows landed since the last line about their kind, from LeftPunch on. The first lines come sooner.
    std::array<int, 10> landed{4, 3, 2, 4};
    std::array<int, 10> landedByOpponent{};  // the heaviest ones of the opponent's robots, for a line of their own
    std::set<CharacterState> praised;        // by the guided fight

    void ResetForRound() { *this = {.landed = {4, 3, 2, 4, 1, 1, 1, 1, 1, 1}}; }
};
