#pragma once
#include "engine/base/Enum.h"

ENUM(ZELTGameState,
     Init,                // scene set-up, intro and count-down; again when a round restarts
     Fight_With_AI,       // input, AI and tag swaps run
     GamePaused,          // the pause screen is open
     Win_Animation,       // the winner celebrates after the deciding knock-out
     Tier_Victory_Scene,  // the same after a title match
     GameOver,            // the loser's last knock-out animation has ended
     GetIn_GetOut,        // two robots of a team change places
     Round_End,           // a round has ended and its screen is due
     Special,             // a special move's cinematic is playing
     Rip_Off)             // nothing sets it

// Where the fight stands, and with it how fast the game's time runs: every fight component reads `State`.
class GameStateMachine {
public:
    static ZELTGameState State;           // change it through SetState
    static ZELTGameState pausePrevState;  // the state to go back to when the pause ends
    static float m_fGamePlaySpeed;        // the time scale while the robots fight

    static ZELTGameState GetState() { return State; }
    // The same state again changes nothing unless it is forced, which applies its time scale anew. During a pause it
    // counts from its end on; forced, it ends the pause.
    static void SetState(ZELTGameState newState, bool _forceSetState = false);
    static void UpdategamePlayTime(float time) { m_fGamePlaySpeed = time; }  // counts from the next fighting state on
    static void SetPauseStateActive(bool bIsPause);

    // Slow motion is a factor of its own beside the state's scale, so that neither forgets the other. 1 ends it.
    static void SetSlowMotion(float factor);
    static void EaseIn();  // after a pause the time comes back slowly
    static void Reset();   // as at the program's start

private:
    static void ApplyTimeScale();
    static void BeginPause();
    static void FollowEase();
    static float stateScale_, slowMotion_, easing_;
    static double easesSince_;
    static bool isPauseDue_;
};
