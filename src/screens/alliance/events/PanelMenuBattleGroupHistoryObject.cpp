#include "screens/alliance/events/PanelMenuBattleGroupHistoryObject.h"

#include <cmath>

#include "alliance/events/EventSetData.h"
#include "config/Localization.h"
#include "engine/base/Text.h"

LAYOUT_CLASS(PanelMenuBattleGroupHistoryObject);

void PanelMenuBattleGroupHistoryObject::EnableSet(const EventSetData& set) {
    Object().SetActive(true);
    float explored = 0;
    for (const BattleGroupData& group : set.m_BattleGroupList)
        explored += group.PercentageCompletion / float(set.m_BattleGroupList.size());
    labelSet->SetText(Localize("k_BG_SET", set.id + 1));
    labelBattlegroupCount->SetText(std::to_string(set.m_BattleGroupList.size()));
    labelPointsEarned->SetText(FormatText("{0:n0}", std::floor(set.Scoring.Points)));
    labelPrestigeEarned->SetText(FormatText("{0:n0}", std::floor(set.Scoring.Performance)));
    labelUserCount->SetText(std::to_string(set.Scoring.UserPointsContribution.size()));
    labelPercentageCompletion->SetText(FormatText("{0}%", int(explored)));
}
