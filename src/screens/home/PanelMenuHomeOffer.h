#pragma once
#include "engine/base/Ptr.h"
#include "engine/widgets/Widgets.h"

class StoreDataItem;

// What is on offer, on the home screen, one after the other: what it is, how much less it costs and until when.
class PanelMenuHomeOffer : public engine::UIView {
public:
    void EnableOffers();
    HANDLER(OnButton_Offer);

protected:
    static constexpr float TIME_CYCLE = 5, TIME_SCALE = 0.75f;
    WIDGET(UIWidget, widgetOffer);
    WIDGET(UISprite, spriteOffer);
    WIDGET(UISprite, spriteMark);  // of a case
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelTimer);
    WIDGET(UILabel, labelCount);

private:
    Routine DelayedCycleOffers();
    void SetOffer(std::size_t index, const std::vector<Ptr<StoreDataItem>>& offers);
    std::string offerCurrent;
};
