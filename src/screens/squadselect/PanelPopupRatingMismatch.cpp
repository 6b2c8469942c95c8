#include "screens/squadselect/PanelPopupRatingMismatch.h"

#include "engine/base/Text.h"

LAYOUT_CLASS(PanelPopupRatingMismatch);
LAYOUT_CLASS(PanelPopupVsWeightWarning);

void PanelPopupRatingMismatch::ShowPopup(int totalRating, int recommendedRating) {
    labelRatingTotal->SetNumber(totalRating);
    labelRatingRecommended->SetNumber(recommendedRating);
}

void PanelPopupVsWeightWarning::ShowPopup(float totalRating, float recommendedRating) {
    labelRatingTotal->SetText(FormatText("{0:0.##}", totalRating));
    labelRatingRecommended->SetText(FormatText("{0:0.##}", recommendedRating));
}
