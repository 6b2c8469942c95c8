#include "fight/match/GameStateMachine.h"

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

ZELTGameState GameStateMachine::State = ZELTGameState::Init;
ZELTGameState GameStateMachine::pausePrevState = ZELTGameState::Fight_With_AI;
float GameStateMachine::m_fGamePlaySpeed = 1;
float GameStateMachine::stateScale_ = 1;
float GameStateMachine::slowMotion_ = 1;

namespace {
const bool stateResets = (engine::OnReset(&GameStateMachine::Reset), true);
}

void GameStateMachine::SetState(ZELTGameState newState, bool _forceSetState) {
    if (newState == State && !_forceSetState) return;
    switch (newState) {
        case ZELTGameState::Fight_With_AI:
        case ZELTGameState::GetIn_GetOut:
        case ZELTGameState::Special:
            stateScale_ = m_fGamePlaySpeed;
            break;
        case ZELTGameState::GamePaused:
            stateScale_ = 0;
            break;
        case ZELTGameState::Rip_Off:
            break;
        default:
            stateScale_ = 1;
            break;
    }
    State = newState;
    ApplyTimeScale();
}

void GameStateMachine::SetPauseStateActive(bool bIsPause) {
    if (!bIsPause) return SetState(pausePrevState);
    if (State == ZELTGameState::GamePaused) return;
    pausePrevState = State;
    SetState(ZELTGameState::GamePaused);
}

void GameStateMachine::SetSlowMotion(float factor) {
    slowMotion_ = factor;
    ApplyTimeScale();
}

void GameStateMachine::ApplyTimeScale() { Time::SetScale(stateScale_ * slowMotion_); }

void GameStateMachine::Reset() {
    State = ZELTGameState::Init;
    pausePrevState = ZELTGameState::Fight_With_AI;
    m_fGamePlaySpeed = stateScale_ = slowMotion_ = 1;
}
