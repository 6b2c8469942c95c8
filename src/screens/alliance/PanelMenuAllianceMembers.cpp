#include "screens/alliance/PanelMenuAllianceMembers.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "alliance/AllianceMembership.h"
#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/UISteady.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMemberCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanJoinRequests.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "ui/ChangingText.h"
#include "ui/TileList.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelMenuAllianceRequestObject);
LAYOUT_CLASS(PanelMenuAllianceMembers);

static std::string Trail(const QV_ClanJoinRequest& request, const std::string& before = "") {
    std::string left = request.expiresAt ? UIChatMessage::TimeLeftTxt(request.expiresAt) : "";
    return left + (left.empty() || before.empty() ? "" : " · ") + before;
}

void PanelMenuAllianceRequestObject::EnableRequest(Ptr<QV_ClanJoinRequest> request) {
    _request = request;
    Object().SetActive(true);
    UISteady::Shows(Object(), request->id);
    labelName->SetText(MachineSign::Name(*request->user));
    labelLevel->SetText(Localize("k_LEVEL_LABEL", std::max(1, request->user->profileScores->level)));
    ChangingText::Show(*labelTrail, [request] { return Trail(*request); });
    AskService(GetClanTrail{.about = {"username", request->user->userName}, .evt = "left", .limit = 3},
               {this, [this, request](auto& trail) {
                    if (!trail || trail->empty() || _request != request) return;
                    std::vector<std::string> names;
                    for (auto& event : *trail)
                        if (auto* name = event.evt_data.Find("clan_name"); name && !std::ranges::count(names, *name))
                            names.push_back(*name);
                    ChangingText::Show(*labelTrail, [request, names = UILabel::Plain(Join(names, ", "))] {
                        return Trail(*request, Localize("k_ALLIANCE_WAS_IN", names));
                    });
                }});
}
void PanelMenuAllianceRequestObject::OnButton_Select() { PanelPopupPlayerProfile::Open(_request->user->userName); }
void PanelMenuAllianceRequestObject::OnButton_Accept() { AllianceActions::Answer(_request, true); }
void PanelMenuAllianceRequestObject::OnButton_Reject() { AllianceActions::Answer(_request, false); }

void PanelMenuAllianceMembers::PrepareEnablePanel(bool) {
    constexpr std::int64_t Pause = 5;  // seconds for which the list isn't requested again
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (clan && GameClock::Seconds() - clan->MembersRefreshTimestamp >= Pause) AskService(GetClanMembers{clan->id});
    RestartRoutine("FollowRequests", FollowRequests());
    Refresh();
    scrollMembers->ResetPosition();
}

Routine PanelMenuAllianceMembers::FollowRequests() {
    for (;; co_await RealSeconds(4))
        if (Active() && AllianceMembership::Leads()) AskService(GetClanJoinRequests{ClanCall::Own()});
}

static const char* WhyNobodyAsks(const QV_Clan& clan) {
    bool leads = AllianceMembership::Leads();
    if (clan.IsFull()) return "k_ALLIANCE_NO_ROOM";
    if (clan.privacy == ::ClanPrivacy::open) return leads ? "k_ALLIANCE_ALL_COME_IN" : "k_ALLIANCE_ALL_COME_IN_ASK";
    return leads ? "k_ALLIANCE_NOBODY_ASKS" : "k_ALLIANCE_LEADERS_ANSWER";
}

void PanelMenuAllianceMembers::Refresh() {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan) return;
    PanelNotificationEvents::Forget("JoinRequest");
    labelMembersTotal->SetText(AllianceTexts::Members(*clan));
    members_.Show(*clan, *gridMembers, *scrollMembers);
    auto requests = clan->requests->requestList;
    std::erase_if(requests, [](auto& request) { return !AllianceMembership::Leads() || !request->IsOpen(); });
    StableSort(requests, std::greater(), [](auto& request) {
        const QV_User& user = *request->user;
        return std::pair(QV_Friends::Own().IsFriend(user.userName), !user.bIsBot);
    });
    ShowTiles(requests_, *gridRequests, requests.size(),
              [&](auto& row, std::size_t i) { row.EnableRequest(requests[i]); });
    objRequests->SetActive(!requests.empty());
    objNoRequests->SetActive(requests.empty());
    labelNoRequests->SetKey(WhyNobodyAsks(*clan));
    scrollRequests->InvalidateBounds();
    scrollRequests->UpdatePosition();
}

void PanelMenuAllianceMembers::OnButton_Search() { PanelPopupAllianceUserSearch::FindMembers(); }
