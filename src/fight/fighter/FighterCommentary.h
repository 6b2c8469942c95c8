#pragma once
#include <array>
#include <set>
#include <vector>

enum class CharacterState : int;

struct FighterCommentary {
    std::vector<CharacterState> m_eCharacterMoveSequenceList;  // attacks in a row that have reached the opponent
    std::vector<CharacterState> m_eT2TWeakNessCharacterMoveSequenceList;  // hits with the same attack in a row
    int SucessFullBlockCount = 0, T2T_Hands_Up_CurrentHitCounter = 0;
    // Hits landed since the last comment on this kind of attack, from LeftPunch on. Some counts don't begin at 0, so
    // that the first comments come sooner.
    std::array<int, 10> landed{4, 3, 2, 4};
    std::array<int, 10> landedByOpponent{};  // counted for the comments on the opponent's robots
    std::set<CharacterState> praised;

    void ResetForRound() { *this = {.landed = {4, 3, 2, 4, 1, 1, 1, 1, 1, 1}}; }
};
