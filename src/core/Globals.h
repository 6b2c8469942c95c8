#pragma once
#include <string>
#include <string_view>

enum class CharacterState : int;
enum class eRipOffLevel : int;

// Settings that fights and test fights share for the whole run.
class Globals {
public:
    // --- the fight
    static eRipOffLevel aiRipOffLevel;           // how readily the AI ends a fight with a rip-off
    static float MaxAngleAllowed;                // a robot facing further away hits nothing; degrees
    static bool IsAIvsAIModeEnabled;             // the AI plays the player's robots too
    static CharacterState currSpecialMoveState;  // the special move in progress
    static bool bIsSwipeEnable;                  // its swipes count now
    static std::string NextLeveltoLoad;

    // --- controls
    static bool bIsUsingJoyStick;
    static constexpr float doubleTapDuration = 0.35f;

    // --- test fights and tools
    static std::string Testing_PlayerRobotName, Testing_OpponentRobotName;
    static constexpr std::string_view Menu3dSceneLD = "Menu3Dscene";

    static void Reset();
};
