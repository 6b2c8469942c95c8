#include "save/PlayerSaveData.h"

void PlayerSaveData::SaveToServer(bool) {}
