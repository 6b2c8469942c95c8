#include "fight/match/GameStateMachine.h"

#include <algorithm>
#include <glm/common.hpp>
#include <utility>

#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"

ZELTGameState GameStateMachine::State = ZELTGameState::Init;
ZELTGameState GameStateMachine::pausePrevState = ZELTGameState::Fight_With_AI;
float GameStateMachine::m_fGamePlaySpeed = 1;
float GameStateMachine::stateScale_ = 1;
float GameStateMachine::slowMotion_ = 1;
float GameStateMachine::easing_ = 1;
double GameStateMachine::easesSince_ = 0;
bool GameStateMachine::isPauseDue_ = false;

namespace {
const bool stateResets = (engine::OnReset(&GameStateMachine::Reset), true);
}

void GameStateMachine::SetState(ZELTGameState newState, bool _forceSetState) {
    if (newState == State && !_forceSetState) return;
    if (State == ZELTGameState::GamePaused && !_forceSetState) return void(pausePrevState = newState);
    switch (newState) {
        case ZELTGameState::Fight_With_AI:
        case ZELTGameState::GetIn_GetOut:
        case ZELTGameState::Special:
            stateScale_ = m_fGamePlaySpeed;
            break;
        case ZELTGameState::GamePaused:
            stateScale_ = 0;
            break;
        default:
            stateScale_ = 1;
            break;
    }
    State = newState;
    ApplyTimeScale();
}

// The pause begins after the frame, because a state that is forced later in the same frame would end it.
void GameStateMachine::SetPauseStateActive(bool bIsPause) {
    isPauseDue_ = bIsPause;
    if (bIsPause) engine::Loop::AfterFrame(&GameStateMachine::BeginPause);
    else if (State == ZELTGameState::GamePaused) SetState(pausePrevState, true);
}
void GameStateMachine::BeginPause() {
    if (!std::exchange(isPauseDue_, false) || State == ZELTGameState::GamePaused) return;
    pausePrevState = State;
    SetState(ZELTGameState::GamePaused);
}

void GameStateMachine::SetSlowMotion(float factor) {
    slowMotion_ = factor;
    ApplyTimeScale();
}

// After a pause, time starts slowly, so that the player can find the buttons before anything hits.
void GameStateMachine::EaseIn() {
    easesSince_ = Time::Unscaled();
    if (easing_ == 1) easing_ = 0, FollowEase();
}
void GameStateMachine::FollowEase() {
    // Seconds at the slowest speed, seconds until full speed, and the slowest speed.
    constexpr float still = 0.5f, whole = 1.2f, least = 0.02f;
    if (easing_ == 1) return;
    easing_ = std::max(glm::smoothstep(still, whole, float(Time::Unscaled() - easesSince_)), least);
    ApplyTimeScale();
    engine::Loop::AfterFrame(&GameStateMachine::FollowEase);
}

void GameStateMachine::ApplyTimeScale() { Time::SetScale(stateScale_ * slowMotion_ * easing_); }

void GameStateMachine::Reset() {
    State = ZELTGameState::Init;
    pausePrevState = ZELTGameState::Fight_With_AI;
    m_fGamePlaySpeed = stateScale_ = slowMotion_ = easing_ = 1;
    isPauseDue_ = false;
}
