#include "config/Localization.h"
#include "hub/Permission.h"
#include "platform/native/QVLocationManager.h"
#include "progression/events/EventData.h"
#include "progression/events/ModeData.h"
#include "screens/liveevents/PanelMenuEvents.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"

// Some events admit only players who are near a certain location. While the position is checked, the event's card may
// show another event, so the event itself is passed on.

void PanelMenuEvents::ComeTo(Ptr<EventData> event) {
    const ModeData* mode = event->modeData.Get();
    if (!mode || !mode->GetEligibilityLocation() || event->bIsSelected) return SelectEvent(event);
    auto answered = [this, event](bool isGranted) {
        if (isGranted) RestartRoutine("DelayedCheckPlace", DelayedCheckPlace(event));
        else
            PopupManager::Tell(Localize("k_LOCATION_PPEMISSION_DENIED_TITLE"),
                               Localize("k_LOCATION_PPEMISSION_DENIED_MSG"));
    };
    PopupManager::Ask("PanelPopupYesNo", "",
                      {.title = Localize("k_LOCATION_BASED_EVENT_TITLE"),
                       .body = Localize("k_LOCATION_EVENT_Description", mode->locationStr),
                       .left = Localize("k_BUTTON_CLOSE"),
                       .right = Localize("k_BUTTON_PROCEED"),
                       .enterSaysYes = true},
                      OnYes({this, [this, answered] {
                                 Permission::Ask(Permission::Kind::Place, {this, answered});
                             }}));
}

Routine PanelMenuEvents::DelayedCheckPlace(Ptr<EventData> event) {
    QVLocationManager::AskForLocation();
    {
        WaitingSign sign;
        while (QVLocationManager::IsAsking()) co_await RealSeconds(0.5);
    }
    const QVLocation& place = QVLocationManager::GetUserLocation();
    const ModeData& mode = *event->modeData;
    if (!place.IsKnown())
        co_return PopupManager::Tell(Localize("k_LOCATION_TIMEOUT_TITLE"), Localize("k_LOCATION_TIMEOUT_DISC"));
    if (engine::Place::Kilometres(place, {mode.latitude, mode.longitude}) <= mode.radius) co_return SelectEvent(event);
    PopupManager::Tell(Localize("k_EVENT_ELIGIBILITY_TITLE"), Localize("k_EVENT_ELIGIBILITY_LOCATION"));
}
