#include "save/PlayerProfileData.h"

#include "characters/GameParts.h"
#include "engine/base/Text.h"
#include "save/PlayerData.h"

PlayerProfileData::PlayerProfileData() = default;

void PlayerProfileData::Save(bool) {}
