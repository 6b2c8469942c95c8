#include "fight/fighter/InputBuffer.h"

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "fight/moves/CommonFightData.h"
#include "fight/moves/FightTables.h"

CharacterState InputBuffer::currSpecialMoveState = CharacterState::None;
bool InputBuffer::bIsSwipeEnable = false, InputBuffer::bIsSpecialMoveSwipeActive = false;

namespace {
const bool swipeResets = (engine::OnReset(&InputBuffer::ResetSpecialMoveSwipeData), true);
}

// An expired input isn't moved back, so an older input behind it stays where it is.
void InputBuffer::PushInputBuffer(InputControl val) {
    for (std::size_t i = inputBuffer.size() - 1; i > 0; --i) {
        if (inputBufferTime[i - 1] == 0) continue;
        inputBuffer[i] = inputBuffer[i - 1];
        inputBufferTime[i] = inputBufferTime[i - 1];
    }
    inputBuffer[0] = val;
    inputBufferTime[0] = Time::Now();
}

void InputBuffer::UpdateInputBuffer() {
    for (std::size_t i = 0; i < inputBuffer.size(); ++i) {
        if (inputBufferTime[i] == 0 || Time::Now() - inputBufferTime[i] <= bufferClearTime) continue;
        inputBuffer[i] = InputControl::None;
        inputBufferTime[i] = 0;
    }
}

void InputBuffer::ClearInputBuffer() {
    inputBuffer.fill(InputControl::None);
    inputBufferTime.fill(0);
}

// Finds the shortest sequence of inputs, up to the latest one, that is a move.
CharacterState InputBuffer::CheckInputBufferMove() {
    const CommonFightData& data = FightTables::Current().m_CommonFightDataSO->CommonFightData;
    tempBuffer = NameOf(inputBuffer[0]);
    CharacterState move = CharacterState::None;
    for (std::size_t i = 1; i < inputBuffer.size(); ++i) {
        tempBuffer = std::string(NameOf(inputBuffer[i])) + "+" + tempBuffer;
        if (move == CharacterState::None) move = data.GetControlMappingState(tempBuffer);
    }
    return move;
}

void InputBuffer::AddInputToBuffer(eGestureEventTypes swipeDirection) {
    CharacterState special = currSpecialMoveState;
    auto is = [&](CharacterState action) { return special == action || special == States::ReactionTo(action); };
    if ((is(CharacterState::SpecialMove2) && swipeDirection == eGestureEventTypes::Right) ||
        (is(CharacterState::SpecialMove3) && swipeDirection == eGestureEventTypes::Up))
        bIsSpecialMoveSwipeActive = true;
}

void InputBuffer::ResetSpecialMoveSwipeData() {
    currSpecialMoveState = CharacterState::None;
    bIsSwipeEnable = false;
    bIsSpecialMoveSwipeActive = false;
}
