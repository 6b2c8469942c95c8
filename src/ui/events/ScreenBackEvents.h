#pragma once
#include "engine/base/Event.h"

// Tells the menu's screens that the back key was pressed on them, or that the player has returned from a fight.
struct ScreenBackEvents {
    static Event<> OnHomeBackEvent, OnSquadInfoBackEvent, OnStoryBackEvent, OnAllianceBackEvent, OnVersusBackEvent,
        OnEventsBackEvent, OnLootBackEvent, OnStoreBackEvent, OnSocialBackEvent, OnObjectivesBackEvent;
    static Event<> OnStoryProgressEvent, OnVersusProgressEvent, OnAllianceEventsProgressEvent, OnEventsProgressEvent;
};
