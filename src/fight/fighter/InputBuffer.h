#pragma once
#include <array>
#include <string>

#include "fight/FightTypes.h"

// The player's last six inputs, each kept for half a second. Some sequences, such as a direction and a punch, are
// special attacks.
class InputBuffer {
public:
    static constexpr float bufferClearTime = 0.5f;
    // About the special move in progress: which one it is, whether swipes count now, and whether the player has made
    // the right one.
    static CharacterState currSpecialMoveState;
    static bool bIsSwipeEnable, bIsSpecialMoveSwipeActive;

    void PushInputBuffer(InputControl val);
    void UpdateInputBuffer();
    void ClearInputBuffer();
    CharacterState CheckInputBufferMove();                     // None if the sequence has no meaning
    void AddInputToBuffer(eGestureEventTypes swipeDirection);  // for the quick-time event of a special move
    static void ResetSpecialMoveSwipeData();

private:
    std::array<InputControl, 6> inputBuffer{};  // the newest first
    std::array<double, 6> inputBufferTime{};    // 0: empty
    std::string tempBuffer;
};
