#pragma once
#include "screens/versus/PanelMenuVersusSeasonObject.h"

// The alliance's season: the points that its members have won together, its rank, and the distance to the next prize.
class PanelMenuAllianceSeasonObject : public PanelMenuVersusSeasonObject {
public:
    void UpdateStanding();
    // Explains the alliance's seasons. As a lesson, the explanation is shorter, and can be closed only on its last
    // page.
    static void Explain(bool isLesson);

    HANDLER(OnButton_Info) { Explain(false); }
    HANDLER(OnButton_Rewards);
    HANDLER(OnButton_Leaderboard);
    HANDLER(OnButton_FeaturedCharacter);
    HANDLER(OnButton_Multipliers);

protected:
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelMultiplier);
    WIDGET(SceneObject, objBadge);  // number of multipliers that the player may start
    WIDGET(UILabel, labelBadge);
    WIDGET(SceneObject, buttonFeaturedCharacter);

    void OnSeasonOver() override;
};
