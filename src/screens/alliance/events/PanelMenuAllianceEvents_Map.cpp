#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"
#include "progression/events/EventData.h"
#include "screens/alliance/events/PanelMenuAllianceEvents.h"
#include "screens/nodemap/PanelMenuNodeSelectObject.h"
#include "ui/events/PanelNotificationEvents.h"

// The map, on which other members fight, too: each place is one's at a time.

static std::string MemberName(const std::string& userName) {
    auto clan = QV_SignedIn::Clan();
    auto member = clan ? clan->GetMember(userName) : nullptr;
    return UILabel::Plain(member ? AsyncGameManager::GetUserName(*member) : userName);
}

void PanelMenuAllianceEvents::InitializeMap() {
    panelChat->Initialize(false);
    objChat->SetActive(false);
    panelNodes->SetGate({this, &PanelMenuAllianceEvents::AskForPlace});
}

void PanelMenuAllianceEvents::AskForPlace(int node, Callback<bool> answer) {
    if (!eventData->IsAllianceEventSet()) return answer(true);
    auto done = [answer](eNodeRefusal refusal) {
        if (refusal != eNodeRefusal::None)
            PanelNotificationTextEvents::AttemptShowText(Localize("k_BG_PLACE_" + ToUpper(NameOf(refusal))), 3);
        answer(refusal == eNodeRefusal::None);
    };
    AllianceEventProgressionData::Of(eventData)->AcquireLockForFight(node, {this, done});
}

// Who is where, and who has beaten whom.
Routine PanelMenuAllianceEvents::DelayedUpdatePlaces() {
    for (;; co_await Seconds(1)) {
        objChatBadge->SetActive(PanelMenuAllianceChat::HasUnread());
        if (State() != eEventsState::SELECT_NODE || IsBusy()) continue;
        const auto& record = *AllianceEventProgressionData::Of(eventData);
        if (eventData->IsAllianceEventSet() && !record.CurrentBattleGroup()) {
            Say("k_BG_SET_OVER", "k_BG_SET_OVER_INFO");
            LeaveMap();
            continue;
        }
        for (int i = 0; auto* place = panelNodes->GetNodeObject(i, false); ++i) {
            const BattleGroupNodeData* data = place->Index() < 0 ? nullptr : record.GetNodeData(i);
            if (!data || data->IsUntouched()) place->ShowMember("", 0);
            else if (data->IsFought())
                place->ShowMember(MemberName(data->activeUserName), data->activeUserEndTime - GameClock::Seconds());
            else place->ShowMember(MemberName(data->capturedBy), 0);
        }
    }
}

// ---- The alliance's chat over it ----

void PanelMenuAllianceEvents::ToggleChat(bool shown) {
    objChat->SetActive(shown);
    if (shown) panelChat->Enable(false);
    else panelChat->Disable(true);
}
void PanelMenuAllianceEvents::OnButton_Chat() {
    if (!IsBusy()) ToggleChat(true);
}
void PanelMenuAllianceEvents::OnButton_CloseChat() { ToggleChat(false); }

void PanelMenuAllianceEvents::OnButton_Difficulties() {
    if (objChat->IsActive()) ToggleChat(false);
    else PanelMenuEvents::OnButton_Difficulties();
}
