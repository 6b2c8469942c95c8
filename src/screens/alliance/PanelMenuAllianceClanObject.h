#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/AllianceSign.h"

class QV_Clan;

// An alliance in a list. A press tells more of it.
class PanelMenuAllianceClanObject : public engine::UIView {
public:
    void EnableClan(Ptr<QV_Clan> clan);
    HANDLER(OnButton_Select);

private:
    WIDGET(AllianceSign, sign);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelMembers);
    WIDGET(UILabel, labelTrophy);
    WIDGET(UILabel, labelType);

    Ptr<QV_Clan> _clan;
};
