#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"

// One reason for points, and how many.
class PanelMenuAlliancePointsObject : public engine::UIView {
public:
    void EnablePoints(const std::string& title, int points);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelPoints);
};

// What a won fight has brought to the alliance's season: line by line, and then on the way to the next prize.
class PanelMenuAllianceProgress : public engine::UIView {
public:
    Routine TallyProgress(Ptr<EventData> season);                                   // until the player goes on
    bool IsTold() const { return Object().IsActive() && buttonClose->IsActive(); }  // and waits for him

    HANDLER(OnButton_Close) { canClose = true; }

private:
    WIDGET(UIGrid, gridPointsTally);
    WIDGETS(PanelMenuAlliancePointsObject, pointsObjects);
    WIDGET(UILabel, labelPointsTotal);
    WIDGET(PanelMenuAllianceSeasonObject, objSeason);
    WIDGET(SceneObject, buttonClose);

    static constexpr float TIME_TALLY_POINTS = 0.5f;
    Routine DelayedTallyPoints();
    Routine DelayedTallyPointsTotal(int from, int to);
    bool canClose = false;
};
