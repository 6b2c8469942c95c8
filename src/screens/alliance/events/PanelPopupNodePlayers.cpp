#include "screens/alliance/events/PanelPopupNodePlayers.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "online/backend/QV_SignedIn.h"
#include "online/chat/QV_ChatHandler.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_User.h"
#include "online/records/SharedOpponent.h"
#include "online/service/QV_AsyncChat.h"
#include "ui/TileList.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelPopupNodePlayerObject);
LAYOUT_CLASS(PanelPopupNodePlayers);

static bool IsOnline(const QV_User& user) {
    const QV_ChatHandler* chat = QV_AsyncChat::Instance ? QV_AsyncChat::Instance->ChatHandler() : nullptr;
    return user.IsMatched(QV_SignedIn::userName) || (!user.bIsBot && chat && chat->IsUserConnected(user.userName));
}

void PanelPopupNodePlayerObject::EnablePlayer(const CoopPlayerStats& stats, const QV_User* user,
                                              const std::string& damage) {
    labelName->SetText(user ? MachineSign::Name(*user) : Localize("k_ALLIANCE_FORMER_MEMBER"));
    labelCountry->SetText(user ? ToUpper(user->country) : "");
    labelDamage->SetText(damage);
    labelDefeats->SetNumber(stats.ugeDefeats);
    objOnline->SetActive(user && IsOnline(*user));
}

PanelPopupNodePlayers* PanelPopupNodePlayers::Open(const Players& players, const FindUser& find, bool onlyGiants,
                                                   bool isInShares) {
    if (players().empty()) {
        PanelNotificationTextEvents::AttemptShowText(Localize(onlyGiants ? "k_COOP_NOBODY" : "k_MEMBERS_NOBODY"), 3);
        return nullptr;
    }
    auto& popup = PopupManager::Open<PanelPopupNodePlayers>();
    popup._players = players, popup._find = find, popup._isInShares = isInShares;
    popup.labelTitle->SetText(Localize("k_POP_TEAM_NODE_TITLE"));
    popup.labelColumnDefeats->SetText(Localize(onlyGiants ? "k_POP_TEAM_NODE_GIANTS" : "k_BG_COLUMN_WINS"));
    popup.labelColumnDamage->SetText(Localize(isInShares ? "k_POP_TEAM_NODE_SHARE" : "k_POP_TEAM_NODE_DAMAGE"));
    popup.Show();
    popup.scrollPlayers->ResetPosition();
    popup.Filled();
    return &popup;
}

void PanelPopupNodePlayers::Show() {
    std::vector<CoopPlayerStats> players = _players();
    if (players.empty()) return;  // the map is over, but the popup keeps its latest list
    ShowTiles(_rows, *gridPlayers, players.size(), [&](auto& row, std::size_t i) {
        const CoopPlayerStats& player = players[i];
        row.EnablePlayer(
            player, _find(player.userName).Get(),
            _isInShares ? fmt::format("{}%", player.share) : FormatText("{0:n0}", std::floor(player.totalScore)));
    });
}

void PanelPopupNodePlayers::Appear() { RestartRoutine("DelayedFollow", DelayedFollow()); }
Routine PanelPopupNodePlayers::DelayedFollow() {
    for (int second = 0;; ++second, co_await Seconds(1)) {
        if (second % 5 == 0) SeeWhoIsHere();
        Show();
    }
}

// Players who fight together in an event don't always share a chat room, so the chat asks each of them whether they are
// online.
void PanelPopupNodePlayers::SeeWhoIsHere() const {
    QV_AsyncChat::TellOthers([this](QV_ChatHandler& chat) {
        for (const CoopPlayerStats& player : _players())
            if (!MachineSign::IsOn(player.userName)) chat.AskWhetherHere(player.userName);
    });
}

void PanelPopupNodePlayers::OpenForGroup(const Players& players, const FindUser& find) {
    Open(players, find, true, true);
}

void PanelPopupNodePlayers::OpenForPlace(const Players& players, const FindUser& find) {
    if (auto* popup = Open(players, find, true, true)) popup->labelTitle->SetText(Localize("k_POP_TEAM_HERE_TITLE"));
}

void PanelPopupNodePlayers::OpenForMembers(const Players& players, bool onlyGiants) {
    auto find = [clan = QV_SignedIn::Clan()](const std::string& name) mutable {
        // Keeps the last known alliance, because the player may have just left it.
        if (Ptr<QV_Clan> now = QV_SignedIn::Clan()) clan = now;
        return clan ? clan->Recall(name) : nullptr;
    };
    Open(players, find, onlyGiants, false);
}
