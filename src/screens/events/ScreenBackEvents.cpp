#include "screens/events/ScreenBackEvents.h"

using S = ScreenBackEvents;

Event<> S::OnHomeBackEvent, S::OnSquadInfoBackEvent, S::OnStoryBackEvent, S::OnAllianceBackEvent, S::OnVersusBackEvent,
    S::OnEventsBackEvent, S::OnLootBackEvent, S::OnItemsBackEvent, S::OnStoreBackEvent, S::OnEnergyBackEvent,
    S::OnSocialBackEvent, S::OnObjectivesBackEvent;
Event<> S::OnStoryProgressEvent, S::OnVersusProgressEvent, S::OnAllianceEventsProgressEvent, S::OnEventsProgressEvent;

void ScreenBackEvents::Raise(UIManager::MenuState screen) {
    using enum UIManager::MenuState;
    switch (screen) {
        case HOME:
            return OnHomeBackEvent();
        case SQUAD:
            return OnSquadInfoBackEvent();
        case STORY:
            return OnStoryBackEvent();
        case ALLIANCE:
            return OnAllianceBackEvent();
        case VERSUS:
            return OnVersusBackEvent();
        case EVENTS:
            return OnEventsBackEvent();
        case LOOT:
            return OnLootBackEvent();
        case ITEMS:
            return OnItemsBackEvent();
        case STORE:
            return OnStoreBackEvent();
        case ENERGY:
            return OnEnergyBackEvent();
        case SOCIAL:
            return OnSocialBackEvent();
        case OBJECTIVES:
            return OnObjectivesBackEvent();
        default:
            return;
    }
}
