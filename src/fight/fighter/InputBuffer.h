#pragma once
#include <array>
#include <string>

#include "fight/FightTypes.h"

// The player's last six inputs, each kept for half a second. Some sequences are attacks of their own.
class InputBuffer {
public:
    static constexpr float bufferClearTime = 0.5f;
    // The special move in progress; whether swipes count now; whether the player has made the right swipe.
    static CharacterState currSpecialMoveState;
    static bool bIsSwipeEnable, bIsSpecialMoveSwipeActive;

    void PushInputBuffer(InputControl val);
    void UpdateInputBuffer();
    void ClearInputBuffer();
    CharacterState CheckInputBufferMove();  // None if the sequence has no meaning
    void AddInputToBuffer(eGestureEventTypes swipeDirection);
    static void ResetSpecialMoveSwipeData();

private:
    std::array<InputControl, 6> inputBuffer{};  // newest first
    std::array<double, 6> inputBufferTime{};    // game time of each input; 0: no input
    std::string tempBuffer;
};
