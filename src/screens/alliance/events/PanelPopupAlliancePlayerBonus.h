#pragma once
#include "ui/PopUpBase.h"

class EventData;

// What it means that the player has finished maps of an event before: more points for his alliance, stronger opponents.
class PanelPopupAlliancePlayerBonus : public PopUpBase {
public:
    static void Open(const EventData& event, int difficulty);

protected:
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelCompletions);
    WIDGET(SceneObject, objPoints);
    WIDGET(UILabel, labelPoints);
    WIDGET(UILabel, labelDifficultyTitle);
    WIDGET(UILabel, labelDiffCompletions);
    WIDGET(UILabel, labelDiffRatings);
};
