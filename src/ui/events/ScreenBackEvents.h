#pragma once
#include "engine/base/Event.h"

// What the screens' owner tells the menu's screens: that the back key was pressed on them, and that the player has come
// back from a fight, so that they show the progress. Each screen goes back inside itself, or asks to quit at its root.
struct ScreenBackEvents {
    static Event<> OnHomeBackEvent, OnSquadInfoBackEvent, OnStoryBackEvent, OnAllianceBackEvent, OnVersusBackEvent,
        OnEventsBackEvent, OnLootBackEvent, OnStoreBackEvent, OnSocialBackEvent, OnObjectivesBackEvent;
    static Event<> OnStoryProgressEvent, OnVersusProgressEvent, OnAllianceEventsProgressEvent, OnEventsProgressEvent;
};
