#include "screens/squadselect/PanelPopupRatingMismatch.h"

LAYOUT_CLASS(PanelPopupRatingMismatch);
LAYOUT_CLASS(PanelPopupVsWeightWarning);

void PanelPopupRatingMismatch::ShowPopup(int totalRating, int recommendedRating) {
    labelRatingTotal->SetNumber(totalRating);
    labelRatingRecommended->SetNumber(recommendedRating);
}

void PanelPopupVsWeightWarning::ShowPopup(float totalRating, float recommendedRating) {
    labelRatingTotal->SetText(fmt::format("{}", totalRating));
    labelRatingRecommended->SetText(fmt::format("{}", recommendedRating));
}
