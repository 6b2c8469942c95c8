#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Enum.h"

enum class CharacterState : int;
enum class eRipOffLevel : int;
enum class eScene : int;

ENUM(AnimationType, Legacy, Mecanim)

// Settings that fights and test fights share for the whole run, and a few old helpers for texts and numbers.
class Globals {
public:
    // --- the fight
    static eRipOffLevel aiRipOffLevel;           // how readily the AI ends a fight with a rip-off
    static float MaxAngleAllowed;                // a robot facing further away hits nothing; degrees
    static bool IsAIvsAIModeEnabled;             // the AI plays the player's robots too
    static CharacterState currSpecialMoveState;  // the special move in progress
    static bool bIsSwipeEnable;                  // its swipes count now
    static constexpr AnimationType animationType = AnimationType::Mecanim;
    static std::string NextLeveltoLoad;
    static eScene m_currentArena;

    // --- controls
    static bool bIsUsingJoyStick;
    static constexpr float doubleTapDuration = 0.35f, radiusOffset = 0.35f;
    static int _JoystickType;

    // --- test fights and tools
    static std::string ArenaName, Testing_PlayerRobotName, Testing_OpponentRobotName;
    static constexpr std::string_view Menu3dSceneLD = "Menu3Dscene", LoadingSceneName = "Loading";
    static bool bIsConsoleCheatEnabled;
    static int m_iQualityLevel;

    // --- texts: pieces are trimmed, empty ones stay
    static std::vector<std::string> Split(std::string_view s, char c, bool aLowerCase = false);
    static std::vector<std::string> Split(std::string_view s, std::string_view c, bool aLowerCase = false);
    // Without case and white space around.
    static bool Contains(std::string_view s1, std::string_view s2);
    static bool Equals(std::string_view s1, std::string_view s2);
    static bool StartsWith(std::string_view s1, std::string_view s2);
    static bool EndsWith(std::string_view s1, std::string_view s2);
    static std::string ReplaceTextAt(std::string_view aStr, std::size_t aIdx, std::string_view val);
    static int GetOnlyIntegerValues(std::string_view s);  // of the digits alone; 0 without any
    static float GetOnlyFloatValues(std::string_view s);
    static int ConvertToInt(std::string_view s);  // 0, and a line in the log, for what is no number
    static float ConvertToFloat(std::string_view s);
    static std::string ToRoman(int number);  // throws for what is below 0 or above 3999
    static float ConvertToPercentage(float x, float y) { return x / y * 100; }
    static float GetPercentageValue(float factor, float maxValue) { return factor * maxValue / 100; }

    static void Reset();
};
