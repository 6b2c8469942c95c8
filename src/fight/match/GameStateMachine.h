#pragma once
#include "engine/base/Enum.h"

ENUM(ZELTGameState,
     Init,           // scene set-up, intro and count-down; again when a round restarts
     Fight_With_AI,  // input, AI and tag swaps run
     GamePaused,
     Win_Animation,       // the loser of a fight or round falls, and the winner celebrates
     Tier_Victory_Scene,  // the winner of a title match celebrates
     GameOver,            // the last animation of the fight has ended, or the player has quit
     GetIn_GetOut,
     Round_End,  // a round has ended and its screen is due
     Special)    // a special move's cinematic is playing

// The state of the fight. It also decides how fast time runs.
class GameStateMachine {
public:
    static ZELTGameState State;  // change it through SetState
    static ZELTGameState pausePrevState;
    static float m_fGamePlaySpeed;  // the time scale while the robots fight

    static ZELTGameState GetState() { return State; }
    // During a pause, the new state takes effect when the pause ends. With `_forceSetState`, the new state takes effect
    // at once and ends the pause, and is set even if it is the present state.
    static void SetState(ZELTGameState newState, bool _forceSetState = false);
    // Takes effect when the fight next enters `Fight_With_AI`, `GetIn_GetOut` or `Special`.
    static void UpdategamePlayTime(float time) { m_fGamePlaySpeed = time; }
    static void SetPauseStateActive(bool bIsPause);

    // A factor on top of the state's time scale. 1 ends the slow motion.
    static void SetSlowMotion(float factor);
    static void EaseIn();  // after a pause: lets time start slowly
    static void Reset();   // sets everything back to how it is at the program's start

private:
    static void ApplyTimeScale();
    static void BeginPause();
    static void FollowEase();
    static float stateScale_, slowMotion_, easing_;
    static double easesSince_;
    static bool isPauseDue_;
};
