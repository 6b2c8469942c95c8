#include "screens/alliance/events/PanelMenuAllianceSeasonComplete.h"

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "online/clan/AsyncAlliance.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "platform/internet/QVAsyncTimer.h"
#include "progression/events/EventData.h"
#include "progression/events/Seasons.h"

LAYOUT_CLASS(PanelMenuAllianceSeasonCompleteObject);
LAYOUT_CLASS(PanelMenuAllianceSeasonComplete);

void PanelMenuAllianceSeasonCompleteObject::EnableAlliance(const QV_GameScore& alliance, bool isOwn) {
    static constexpr const char* podium[] = {"gold", "MetalSilverTop", "amber"};
    Object().SetActive(true);
    spriteBkg->SetSprite(isOwn ? "ButtonBlue" : "ButtonMetalBlack");
    spriteClan->Show(ParseInt(AsyncAlliance::ClanIcon(alliance.customData), 1));
    labelName->SetText(UILabel::Plain(alliance.name));
    labelPoints->SetText(FormatText("{0:n0}", std::floor(alliance.score)));
    labelRank->SetText(FormatText(alliance.rank > 3 ? "# {0}" : "{0}", alliance.rank));
    labelRank->SetColor(
        Theme::GetColor(alliance.rank >= 1 && alliance.rank <= 3 ? podium[alliance.rank - 1] : "white"));
}

void PanelMenuAllianceSeasonComplete::EnableSeason(const EventData& season, bool hasFailed) {
    Object().SetActive(true);
    labelSeasonCompleteTitle->SetText(season.league->name);
    auto board = season.GetLeaderboardWith_lb_tag("alliance");
    Ptr<QV_GameScores> scores = board ? board->gameScores : nullptr;
    Ptr<QV_GameScore> you = scores ? scores->Own() : nullptr;
    if (you && you->score <= 0) you = nullptr;
    std::size_t shown = 0;
    bool isAmongBest = false;
    for (std::size_t i = 0; scores && i < scores->global.size() && shown < objAllianceSeasonComplete.size(); ++i) {
        const QV_GameScore& row = *scores->global[i];
        if (row.score <= 0) continue;
        bool isOwn = you && you->IsMatched(row.userName);
        isAmongBest |= isOwn;
        objAllianceSeasonComplete[shown++]->EnableAlliance(row, isOwn);
    }
    objSeasonCompleteEmpty->SetActive(shown == 0);
    objSeasonCompleteEmpty->Get<UILabel>()->SetKey(scores      ? "k_ALLIANCE_SEASON_NOBODY"
                                                   : hasFailed ? "k_ALLIANCE_AL_GLOBAL_ALLIANCE_LB_F"
                                                               : "k_CONNECT_FETCH");
    for (; shown < objAllianceSeasonComplete.size(); ++shown) objAllianceSeasonComplete[shown]->DisableAlliance();
    gridSeasonComplete->Reposition();
    if (you && !isAmongBest) objAllianceSeasonCompleteYou->EnableAlliance(*you, true);
    else objAllianceSeasonCompleteYou->DisableAlliance();
    RestartRoutine("CountDown", CountDown());
}

Routine PanelMenuAllianceSeasonComplete::CountDown() {
    for (;; co_await Seconds(1)) {
        const Ptr<EventData> next = Seasons::Next(eGameMode::ALLIANCE_SEASONS);
        const std::int64_t left = next ? next->league->startTimeStamp - GameClock::Seconds() : 0;
        labelNext->SetText(left > 0 ? Localize("k_ALLIANCE_SEASON_NEXT_IN", QVAsyncTimer::FormattedTime(left))
                                    : Localize("k_ALLIANCE_SEASON_NEXT"));
    }
}
