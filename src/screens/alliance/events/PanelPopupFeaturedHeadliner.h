#pragma once
#include "ui/PopUpBase.h"

class FeaturedCharacters;

// The robots that bring more points this season, and how many. All stand in one row, since most seasons have a single
// group; of several the text names who belongs to which. Its title is its own: "Bonuses" would tell of any.
class PanelPopupFeaturedHeadliner : public PopUpBase {
public:
    // With a way to the store's page of that product, while it is sold.
    static void Open(const FeaturedCharacters& stars, const std::string& offer = "");

    HANDLER(OnButton_Offer);

private:
    WIDGET(UILabel, labelDesc);
    WIDGET(UIGrid, gridCharacters);
    WIDGET(SceneObject, buttonOffer);
    WIDGET(UIGrid, gridButtons);
    void PrepareEnablePanel(bool instant) override;  // it may have ended while the store was open

    void LoadOffer();
    std::string _offer;
};
