#include "core/Globals.h"

#include "engine/scene/Loop.h"
#include "fight/ai/AITypes.h"

eRipOffLevel Globals::aiRipOffLevel;
float Globals::MaxAngleAllowed;
bool Globals::IsAIvsAIModeEnabled, Globals::bIsSwipeEnable, Globals::bIsUsingJoyStick;
CharacterState Globals::currSpecialMoveState;
std::string Globals::NextLeveltoLoad, Globals::Testing_PlayerRobotName, Globals::Testing_OpponentRobotName;

static const bool registered = (Globals::Reset(), engine::OnReset(&Globals::Reset), true);

void Globals::Reset() {
    aiRipOffLevel = eRipOffLevel::Low;
    MaxAngleAllowed = 40;
    IsAIvsAIModeEnabled = bIsSwipeEnable = false;
    bIsUsingJoyStick = true;
    currSpecialMoveState = {};
    NextLeveltoLoad = Menu3dSceneLD;
    Testing_PlayerRobotName = "tisco";
    Testing_OpponentRobotName = "renvik";
}
