#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// Asks whether the player really goes with a team that is much weaker than the ones who wait.
class PanelPopupRatingMismatch : public PopUpBase {
public:
    void ShowPopup(int totalRating, int recommendedRating);

protected:
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingRecommended);
};

// The same before a versus event, by the weights that decide who is found for the team.
class PanelPopupVsWeightWarning : public PopUpBase {
public:
    void ShowPopup(float totalRating, float recommendedRating);

protected:
    WIDGET(UILabel, labelRatingTotal);
    WIDGET(UILabel, labelRatingRecommended);
};
