#pragma once
#include "engine/base/Event.h"

// Tells the menu's screens that the player wants to go back, or that they may show what a fight has changed.
struct ScreenBackEvents {
    static Event<> OnHomeBackEvent, OnSquadInfoBackEvent, OnStoryBackEvent, OnAllianceBackEvent, OnVersusBackEvent,
        OnEventsBackEvent, OnLootBackEvent, OnStoreBackEvent, OnSocialBackEvent, OnObjectivesBackEvent;
    static Event<> OnStoryProgressEvent, OnVersusProgressEvent, OnAllianceEventsProgressEvent, OnEventsProgressEvent;
};
