#pragma once
#include "alliance/war/WarRecords.h"
#include "engine/widgets/Widgets.h"

// A war that is over, or a duel: against whom, how it ended, and who did what when it is pressed.
class PanelMenuAllianceWarHistoryObject : public engine::UIView {
public:
    void EnableEvent(const PastWar& war);
    void DisableEvent() { Object().SetActive(false); }
    static void ShowDetails(const PastWar& war);

    HANDLER(OnButton_Enter);

private:
    WIDGET(UILabel, labelClanOpp);
    WIDGET(UILabel, labelExpTime);
    WIDGET(UILabel, labelResult);
    WIDGET(UILabel, labelFinalScore);

    PastWar _data;
};
