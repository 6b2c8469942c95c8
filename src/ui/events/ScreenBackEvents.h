#pragma once
#include "engine/base/Event.h"

// Tells the menu's screens that the back key was pressed on them, or that the player has returned from a fight, so that
// they show the progress. For the back key, a screen goes back one page, or asks whether to quit on its first page.
struct ScreenBackEvents {
    static Event<> OnHomeBackEvent, OnSquadInfoBackEvent, OnStoryBackEvent, OnAllianceBackEvent, OnVersusBackEvent,
        OnEventsBackEvent, OnLootBackEvent, OnStoreBackEvent, OnSocialBackEvent, OnObjectivesBackEvent;
    static Event<> OnStoryProgressEvent, OnVersusProgressEvent, OnAllianceEventsProgressEvent, OnEventsProgressEvent;
};
