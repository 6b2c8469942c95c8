#include "online/backend/Ask.h"
#include "online/records/QV_Friends.h"
#include "progression/events/EventData.h"
#include "progression/versus/SponsoredEvent.h"
#include "progression/versus/VersusBout.h"
#include "screens/social/PanelPopupChallenge.h"
#include "screens/versus/PanelMenuVersus.h"

Routine PanelMenuVersus::DelayedVersusProgress() {
    VersusBout& bout = VersusBout::Current();
    if (bout.isFought && bout.isChallenge) {
        bout.isFought = false;
        co_await DelayedShowChallenge();
        EndTelling();
        co_return LeaveChallenge();  // changes the screen behind the popup with the result
    } else if (bout.isFought) {
        bout.isFought = false;
        co_await panelProgress->TallyProgress();
        if (bout.event && bout.event->IsSponsored()) SendSponsoredEvtProgress(*bout.event);
    }
    EndTelling();
}

// Waits up to 5 seconds until the service has combined the points of both players, and then shows the result.
Routine PanelMenuVersus::DelayedShowChallenge() {
    auto known = [] {
        Ptr<QV_Challenge> challenge = QV_Friends::Own().FindChallenge(VersusBout::Current().session);
        return challenge && (challenge->isMine || !challenge->result.empty()) ? challenge : nullptr;
    };
    for (float waited = 0; waited < 5 && !known(); waited += 0.1f) co_await RealSeconds(0.1f);
    if (auto challenge = known(); challenge && !challenge->result.empty())
        PanelPopupChallenge::Open(FriendCard::Of(challenge));
}

// Tells the sponsor how far the player is. A lost report needs no retry, because the next one has the full progress.
void PanelMenuVersus::SendSponsoredEvtProgress(const EventData& tagEvt) { AskService(TellSponsorOfProgress(tagEvt)); }
