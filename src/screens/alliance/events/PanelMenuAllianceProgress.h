#pragma once
#include "engine/widgets/Widgets.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"

class PanelMenuAlliancePointsObject : public engine::UIView {
public:
    void EnablePoints(const std::string& title, int points);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelPoints);
};

// Shows how many points a fight has brought for the alliance's season: first line by line, and then on the bar that
// leads to the next prize.
class PanelMenuAllianceProgress : public engine::UIView {
public:
    Routine TallyProgress(Ptr<EventData> season);  // ends when the player closes this view
    // All points are shown, so the player can close the view.
    bool IsTold() const { return Object().IsActive() && buttonClose->IsActive(); }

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
