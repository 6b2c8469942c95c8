#pragma once
#include "engine/widgets/Widgets.h"

class EventData;

// The player's points in the season or in an event, and the way to the next prize.
class PanelMenuVersusSeasonObject : public engine::UIView {
public:
    void EnableSeason(Ptr<EventData> data);  // null hides it
    void ShowScore(double score);
    Routine DelayedTally(double from, double to);  // counts up to the new points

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
