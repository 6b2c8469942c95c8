#pragma once
#include <array>
#include <string>

#include "fight/FightTypes.h"

// The last six inputs of the player, which live half a second: a direction and a punch, or a longer row, is another
// attack.
class InputBuffer {
public:
    static constexpr float bufferClearTime = 0.5f;
    // Of the special move in progress: which one, whether swipes count now, and whether the one it asks for was made.
    static CharacterState currSpecialMoveState;
    static bool bIsSwipeEnable, bIsSpecialMoveSwipeActive;

    void PushInputBuffer(InputControl val);
    void UpdateInputBuffer();
    void ClearInputBuffer();
    CharacterState CheckInputBufferMove();                     // None when the row means nothing
    void AddInputToBuffer(eGestureEventTypes swipeDirection);  // of the mini-game in a special move
    static void ResetSpecialMoveSwipeData();

private:
    std::array<InputControl, 6> inputBuffer{};  // the newest first
    std::array<double, 6> inputBufferTime{};    // 0: empty
    std::string tempBuffer;
};
