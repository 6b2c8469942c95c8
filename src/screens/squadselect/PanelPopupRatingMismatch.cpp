#include "screens/squadselect/PanelPopupRatingMismatch.h"

#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupRatingMismatch);
LAYOUT_CLASS(PanelPopupVsWeightWarning);

void PanelPopupRatingMismatch::ShowPopup(int totalRating, int recommendedRating) {
    UISounds::Play("Popup");
    labelRatingTotal->SetNumber(totalRating);
    labelRatingRecommended->SetNumber(recommendedRating);
}

void PanelPopupVsWeightWarning::ShowPopup(float totalRating, float recommendedRating) {
    UISounds::Play("Popup");
    labelRatingTotal->SetText(fmt::format("{}", totalRating));
    labelRatingRecommended->SetText(fmt::format("{}", recommendedRating));
}
