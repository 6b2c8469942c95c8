#pragma once
#include "engine/widgets/Widgets.h"

class EventData;

// The season: how much respect the player has won in it, and how far the next prize is.
class PanelMenuVersusSeasonObject : public engine::UIView {
public:
    void EnableSeason(Ptr<EventData> data);        // none: it hides
    void ShowScore(double score);                  // as if he had that many points
    Routine DelayedTally(double from, double to);  // the points come in

    HANDLER(OnButton_SeasonRewards);
    HANDLER(OnButton_SeasonLeaderboard);

protected:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelTimer);
    WIDGET(UILabel, labelRespect);
    WIDGET(UIProgressBar, barMilestone);
    WIDGET(UILabel, labelMilestone);
    WIDGET(UIGrid, gridReward);

    virtual void OnSeasonOver();
    Ptr<EventData> _data;

private:
    Routine DelayedUpdateSeason();
    int shownMilestone = -1;
};
