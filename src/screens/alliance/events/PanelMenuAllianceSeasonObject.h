#pragma once
#include "screens/versus/PanelMenuVersusSeasonObject.h"

// The alliance's season: what its members have won together, its place, and how far the next prize is.
class PanelMenuAllianceSeasonObject : public PanelMenuVersusSeasonObject {
public:
    void UpdateStanding();               // after the board has answered
    static void Explain(bool isLesson);  // what a season is, page by page; a lesson is short, and read to its end

    HANDLER(OnButton_Info) { Explain(false); }
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_FeaturedCharacter);
    HANDLER(OnButton_Multipliers);

protected:
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelMultiplier);
    WIDGET(SceneObject, objBadge);  // how many multipliers wait for the player to start them
    WIDGET(UILabel, labelBadge);
    WIDGET(SceneObject, buttonFeaturedCharacter);

    void OnSeasonOver() override;
};
