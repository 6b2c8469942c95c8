#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class EventData;

// The two alliances of a duel, on its card: their signs and points.
class PanelMenuAllianceRivalObject : public engine::UIView {
public:
    void ShowDuel(const EventData& event);  // hides itself for other events

protected:
    WIDGET(AllianceSign, signOwn);
    WIDGET(AllianceSign, signRival);
    WIDGET(UILabel, labelScoreOwn);
    WIDGET(UILabel, labelScoreRival);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelBonus);
};
