#pragma once
#include "Test.h"
#include "player/PlayerData.h"
#include "player/TeamSystem.h"
#include "player/items/PlayerWallet.h"
#include "progression/PlayerProgressionData.h"
#include "progression/StoryModeManager.h"
#include "progression/StoryModeProgressionData.h"
#include "save/PlayerSaveData.h"

// The player's data as after a start of the game, without its screens. They are saved on the disk at the end.
struct PlayedSession {
    PlayerData player;
    StoryModeManager stories;
    PlayerProgressionData progress;
    PlayerSaveData save;

    explicit PlayedSession(bool isNew) {
        player.InitialiazeTeamSystem();
        player.m_wallet->Initialize();
        if (isNew) save.ClearAll(false);
        else save.Load();
        player.Initialiaze();
        if (stories.m_defaultStory->Count() > 0) return;
        stories.Instantiate_DefaultStory();
        stories.Instantiate_ExtendedStory();
        progress.InitializeStoryMode();
        progress.InitializeStoryMode_Ext();
    }
    ~PlayedSession() {
        save.SetDirty(PlayerSaveData::ALL, true);
        PlayerSaveData::Flush();
    }
    StoryModeProgressionData& Story() { return *StoryModeProgressionData::Current(); }
};
