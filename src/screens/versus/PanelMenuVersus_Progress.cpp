#include "engine/scene/Loop.h"
#include "online/service/Ask.h"
#include "progression/events/EventData.h"
#include "progression/versus/SponsoredEvent.h"
#include "progression/versus/VersusBout.h"
#include "screens/versus/PanelMenuVersus.h"

Routine PanelMenuVersus::DelayedVersusProgress() {
    VersusBout& bout = VersusBout::Current();
    if (bout.isFought) {
        bout.isFought = false;  // it is told once
        co_await panelProgress->TallyProgress();
        if (bout.event && bout.event->IsSponsored()) SendSponsoredEvtProgress(*bout.event);
    }
    EndTelling();
}

// A report that gets lost is made good by the next one.
void PanelMenuVersus::SendSponsoredEvtProgress(const EventData& tagEvt) { AskService(TellSponsorOfProgress(tagEvt)); }
