#include "core/Globals.h"

#include <algorithm>
#include <stdexcept>

#include "app/GameTypes.h"
#include "core/Utility.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "fight/ai/AITypes.h"

eRipOffLevel Globals::aiRipOffLevel;
float Globals::MaxAngleAllowed;
bool Globals::IsAIvsAIModeEnabled, Globals::bIsSwipeEnable, Globals::bIsUsingJoyStick, Globals::bIsConsoleCheatEnabled;
CharacterState Globals::currSpecialMoveState;
eScene Globals::m_currentArena;
int Globals::_JoystickType, Globals::m_iQualityLevel;
std::string Globals::NextLeveltoLoad, Globals::ArenaName, Globals::Testing_PlayerRobotName,
    Globals::Testing_OpponentRobotName;

namespace {
const bool registered = (Globals::Reset(), engine::OnReset(&Globals::Reset), true);

std::string Plain(std::string_view text) { return ToLower(Trim(text)); }
std::string Digits(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    return digits;
}
}  // namespace

void Globals::Reset() {
    aiRipOffLevel = eRipOffLevel::Low;
    MaxAngleAllowed = 40;
    IsAIvsAIModeEnabled = bIsSwipeEnable = bIsConsoleCheatEnabled = false;
    bIsUsingJoyStick = true;
    currSpecialMoveState = {};
    m_currentArena = eScene::ARENA_1;
    _JoystickType = 1;
    m_iQualityLevel = 2;
    NextLeveltoLoad = Menu3dSceneLD;
    ArenaName.clear();
    Testing_PlayerRobotName = "tisco";
    Testing_OpponentRobotName = "renvik";
}

std::vector<std::string> Globals::Split(std::string_view s, char c, bool) { return Split(s, std::string_view(&c, 1)); }
std::vector<std::string> Globals::Split(std::string_view s, std::string_view c, bool aLowerCase) {
    auto pieces = ::Split(aLowerCase ? ToLower(s) : std::string(s), c);
    for (std::string& piece : pieces) piece = Trim(piece);
    return pieces;
}

bool Globals::Contains(std::string_view s1, std::string_view s2) { return Plain(s1).find(Plain(s2)) != s1.npos; }
bool Globals::Equals(std::string_view s1, std::string_view s2) { return Plain(s1) == Plain(s2); }
bool Globals::StartsWith(std::string_view s1, std::string_view s2) { return Plain(s1).starts_with(Plain(s2)); }
bool Globals::EndsWith(std::string_view s1, std::string_view s2) { return Plain(s1).ends_with(Plain(s2)); }

std::string Globals::ReplaceTextAt(std::string_view aStr, std::size_t aIdx, std::string_view val) {
    return std::string(aStr).replace(aIdx, 1, val);
}
int Globals::GetOnlyIntegerValues(std::string_view s) { return ParseInt(Digits(s)); }
float Globals::GetOnlyFloatValues(std::string_view s) { return ParseFloat(Digits(s)); }

int Globals::ConvertToInt(std::string_view s) {
    auto number = engine::ReadLong(s);
    if (!number) Log::Warn("Globals", "Value is not integer. Error: \"{}\"", s);
    return int(number.value_or(0));
}
float Globals::ConvertToFloat(std::string_view s) {
    auto number = engine::ReadDouble(s);
    if (!number) Log::Warn("Globals", "Value integer/float. Error: \"{}\"", s);
    return float(number.value_or(0));
}

std::string Globals::ToRoman(int number) {
    constexpr std::pair<int, const char*> signs[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                     {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                     {5, "V"},    {4, "IV"},   {1, "I"}};
    if (number < 0 || number > 3999) throw std::invalid_argument("insert value betwheen 1 and 3999");
    std::string roman;
    for (auto [value, sign] : signs)
        for (; number >= value; number -= value) roman += sign;
    return roman;
}
