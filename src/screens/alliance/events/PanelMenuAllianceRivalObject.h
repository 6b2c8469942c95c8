#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class EventData;
class QV_Clan;

class PanelMenuAllianceRivalObject : public engine::UIView {
public:
    void ShowDuel(const EventData& event);  // hides itself if the event isn't a duel between alliances
    HANDLER(OnButton_Rival);

protected:
    WIDGET(AllianceSign, signOwn);
    WIDGET(AllianceSign, signRival);
    WIDGET(UILabel, labelScoreOwn);
    WIDGET(UILabel, labelScoreRival);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelBonus);

    Ptr<QV_Clan> _rival;
};
