#pragma once
#include "ui/PopUpBase.h"

class FeaturedCharacters;

// Shows which robots earn additional points in this season, and how many points.
class PanelPopupFeaturedHeadliner : public PopUpBase {
public:
    // `offer` is the id of a store product. While it is on sale, a button leads there.
    static void Open(const FeaturedCharacters& stars, const std::string& offer = "");

    HANDLER(OnButton_Offer);

private:
    WIDGET(UILabel, labelDesc);
    WIDGET(UIGrid, gridCharacters);
    WIDGET(SceneObject, buttonOffer);
    WIDGET(UIGrid, gridButtons);
    void PrepareEnablePanel(bool instant) override;

    void LoadOffer();
    std::string _offer;
};
