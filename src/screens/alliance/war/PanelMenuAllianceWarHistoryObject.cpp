#include "screens/alliance/war/PanelMenuAllianceWarHistoryObject.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_User.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "screens/liveevents/PanelPopupLeaderboard.h"

LAYOUT_CLASS(PanelMenuAllianceWarHistoryObject);

void PanelMenuAllianceWarHistoryObject::EnableEvent(const PastWar& war) {
    _data = war;
    Object().SetActive(true);
    labelClanOpp->SetText(UILabel::Plain("[" + war.RivalTag + "] " + war.RivalName));
    std::int64_t ago = std::max<std::int64_t>(60, GameClock::Seconds() - war.Time);
    labelExpTime->SetText(Localize(war.IsDuel ? "k_DUEL_AGO" : "k_WAR_AGO", QVAsyncTimer::FormattedTime(ago)));
    labelResult->SetKey(war.IsWon() ? "k_WAR_VICTORY" : "k_WAR_DEFEAT");
    labelResult->SetColor(Theme::GetColor(war.IsWon() ? "gold" : "red"));
    labelFinalScore->SetText(fmt::format("{} : {}", war.Points, war.RivalPoints));
}

void PanelMenuAllianceWarHistoryObject::OnButton_Enter() { ShowDetails(_data); }

void PanelMenuAllianceWarHistoryObject::ShowDetails(const PastWar& war) {
    std::vector<LeaderboardPlayer> rows;
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    for (auto& [userName, points] : war.Members) {
        Ptr<QV_User> member = clan ? clan->GetMember(userName) : nullptr;
        rows.push_back({.Rank = int(rows.size()) + 1,
                        .Name = member ? AsyncGameManager::GetUserName(*member) : Localize("k_ALLIANCE_FORMER_MEMBER"),
                        .Score = FormatText("{0:N0}", points),
                        .Player = userName == QV_SignedIn::userName,
                        .UserName = userName,
                        .IsBot = member && member->bIsBot});
    }
    PanelPopupLeaderboard::Open(Localize("k_WAR_AGAINST", war.RivalName), rows);
}
