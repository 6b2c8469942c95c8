#pragma once
#include <vector>

enum class CharacterState : int;

// What the commentators count of one fighter.
struct FighterCommentary {
    std::vector<CharacterState> m_eCharacterMoveSequenceList;             // blows landed in a row
    std::vector<CharacterState> m_eT2TWeakNessCharacterMoveSequenceList;  // the opponent's, taken in a row
    int SucessFullBlockCount = 0, T2T_Hands_Up_CurrentHitCounter = 0;
    int T2T_Left_Punch_Counter = 4, T2T_Right_Punch_Counter = 3, T2T_Left_Uppercut_Counter = 2,
        T2T_Right_Hook_Counter = 4, T2T_Left_Lowercut_Counter = 0, T2T_Right_Lowercut_Counter = 0,
        T2T_Double_Uppercut_Counter = 0, T2T_Aggressive_Right_Punch_Counter = 0, T2T_Powerful_Right_Hook_Counter = 0,
        T2T_Powerful_Turbo_Counter = 0;
    int T2T_Aggressive_Right_Punch_Counter_Opponent = 0, T2T_Powerful_Right_Hook_Counter_Opponent = 0,
        T2T_Powerful_Turbo_Counter_Opponent = 0;
    // The guided fight has praised this blow already.
    bool LeftLowercutVOPlayed = false, RightHookVOPlayed = false, RightLowercutVOPlayed = false,
         DoubleUppercutVOPlayed = false, PowerfulRightHookVOPlayed = false, RightPunchVOPlayed = false,
         AggressiveRightPunchVOPlayed = false, PowerfulTurboVOPlayed = false;

    void ResetForRound();
};
