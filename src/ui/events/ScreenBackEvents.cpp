#include "ui/events/ScreenBackEvents.h"

using S = ScreenBackEvents;

Event<> S::OnHomeBackEvent, S::OnSquadInfoBackEvent, S::OnStoryBackEvent, S::OnAllianceBackEvent, S::OnVersusBackEvent,
    S::OnEventsBackEvent, S::OnLootBackEvent, S::OnStoreBackEvent, S::OnSocialBackEvent, S::OnObjectivesBackEvent;
Event<> S::OnStoryProgressEvent, S::OnVersusProgressEvent, S::OnAllianceEventsProgressEvent, S::OnEventsProgressEvent;
