#include "screens/alliance/events/PanelPopupNodePlayers.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/records/SharedOpponent.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelPopupNodePlayerObject);
LAYOUT_CLASS(PanelPopupNodePlayers);

static bool IsOnline(const QV_User& user) {
    const QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return user.IsMatched(QV_SignedIn::userName) || (!user.bIsBot && chat && chat->IsUserConnected(user.userName));
}

void PanelPopupNodePlayerObject::EnablePlayer(const CoopPlayerStats& stats, const QV_User* user) {
    labelName->SetText(user ? MachineSign::Name(*user) : Localize("k_ALLIANCE_FORMER_MEMBER"));
    labelCountry->SetText(user ? user->country : "");
    labelDamage->SetText(FormatText("{0:n0}", std::floor(stats.totalScore)));
    labelDefeats->SetText(stats.ugeDefeats > 0 ? std::to_string(stats.ugeDefeats) : "-");
    objOnline->SetActive(user && IsOnline(*user));
}

void PanelPopupNodePlayers::Open(const std::vector<CoopPlayerStats>& players, const FindUser& find) {
    if (players.empty()) return PanelNotificationTextEvents::AttemptShowText(Localize("k_COOP_NOBODY"), 3);
    auto& popup = PopupManager::Open<PanelPopupNodePlayers>();
    for (const CoopPlayerStats& player : players)
        Layout::Make<PanelPopupNodePlayerObject>(*popup.gridPlayers).EnablePlayer(player, find(player.userName).Get());
    popup.gridPlayers->Reposition();
    popup.scrollPlayers->ResetPosition();
}

void PanelPopupNodePlayers::OpenForMembers(const std::vector<CoopPlayerStats>& players) {
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Open(players, [clan](const std::string& name) { return clan ? clan->GetMember(name) : nullptr; });
}
