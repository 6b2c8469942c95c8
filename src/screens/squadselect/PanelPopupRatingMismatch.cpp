#include "screens/squadselect/PanelPopupRatingMismatch.h"

#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupRatingMismatch);

void PanelPopupRatingMismatch::ShowPopup(int totalRating, int recommendedRating) {
    UISounds::Play("Popup");
    labelRatingTotal->SetNumber(totalRating);
    labelRatingRecommended->SetNumber(recommendedRating);
}
