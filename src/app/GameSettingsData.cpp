#include "app/GameSettingsData.h"

#include "engine/resources/Settings.h"

void GameSettingsData::Load() { IsBatterySaverOn = Settings::GetBool("IsBatterySaverOn"); }

void GameSettingsData::Save() {
    Settings::SetBool("IsBatterySaverOn", IsBatterySaverOn);
    Settings::Save();
}

void GameSettingsData::ResetData() { Load(); }
