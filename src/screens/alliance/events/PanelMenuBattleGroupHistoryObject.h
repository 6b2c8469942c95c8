#pragma once
#include "engine/widgets/Widgets.h"

struct EventSetData;

// A set of an alliance event that is over, and what came of it.
class PanelMenuBattleGroupHistoryObject : public engine::UIView {
public:
    void EnableSet(const EventSetData& set);

protected:
    WIDGET(UILabel, labelSet);
    WIDGET(UILabel, labelBattlegroupCount);
    WIDGET(UILabel, labelPointsEarned);
    WIDGET(UILabel, labelPrestigeEarned);
    WIDGET(UILabel, labelUserCount);
    WIDGET(UILabel, labelPercentageCompletion);
};
