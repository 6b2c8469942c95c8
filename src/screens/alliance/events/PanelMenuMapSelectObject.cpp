#include "screens/alliance/events/PanelMenuMapSelectObject.h"

#include <cmath>

#include "alliance/events/AllianceEventProgressionData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "progression/EpisodeData.h"
#include "progression/events/EventData.h"

LAYOUT_CLASS(PanelMenuMapSelectObject);
LAYOUT_CLASS(PanelMenuBattleGroupSelectObject);

void PanelMenuMapSelectObject::EnableMap(const EventData& event, int map, const std::string& price,
                                         Callback<int> select) {
    ShowMap(event, map);
    _difficulty = map;
    _callback = std::move(select);
    ShowButton(Localize("k_UI_CHOOSE"), "");
    int members = event.m_episodeData->GetDifficulty(map).m_RecommendedUserCount;
    labelReplayCount->SetText(Localize("k_BG_PRICE_FOR", price, members));
}

void PanelMenuMapSelectObject::ShowButton(const std::string& text, const std::string& locked) {
    spriteShine->SetActive(false);
    objCompleted->SetActive(false);
    SetActive(spritePriceIcon, false);
    labelReplayCount->SetText("");
    buttonSelect->SetActive(locked.empty());
    labelSelect->SetText(text);
    objLocked->SetActive(!locked.empty());
    labelLocked->SetText(locked);
}

void PanelMenuBattleGroupSelectObject::EnableGroup(const EventData& event, const BattleGroupData& group,
                                                   eJoinRefusal refusal, bool isOwn, Callback<int> select,
                                                   Callback<int> spectate) {
    ShowMap(event, group.m_mapIndex);
    _difficulty = group.m_mapIndex;
    _callback = [select, id = group.id](int) { select(id); };
    _spectate = [spectate, id = group.id] { spectate(id); };
    std::string time = QVAsyncTimer::FormattedTime(event.m_PvEMode->TimeRemaining());
    std::string reason =
        refusal == eJoinRefusal::None ? "" : Localize("k_BG_REFUSED_" + ToUpper(NameOf(refusal)), time);
    bool isCaptured = group.PercentageCompletion >= 100;
    ShowButton(Localize(!isOwn ? "k_BG_JOIN" : isCaptured ? "k_BG_LOOK" : "k_UI_EVENT_CONTINUE"), reason);
    spriteShine->SetActive(isOwn);
    labelBattlegroupIndex->SetText(Localize("k_BG_GROUP", group.id + 1));
    labelNumberUsers->SetText(FormatText("{0}/{1}", group.NumberUsers, group.MaxUsers));
    labelPoints->SetText(Localize("k_UI_EVENT_POINTS", FormatText("{0:n0}", std::floor(group.TotalPoints))));
    barExplored->SetValue(group.PercentageCompletion / 100);
    labelExploredPercentage->SetText(
        Localize("k_BG_EXPLORED_FOR", int(group.PercentageCompletion),
                 event.m_episodeData->GetDifficulty(group.m_mapIndex).m_RecommendedUserCount));
}

void PanelMenuBattleGroupSelectObject::OnButton_Spectate() { _spectate(); }
