#pragma once
#include "engine/widgets/Widgets.h"

// The first of today's offers, on the home screen: what it is, what it costs and until when.
class PanelMenuHomeOffer : public engine::UIView {
public:
    void EnableOffer();
    HANDLER(OnButton_Offer);

protected:
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelTag);
    WIDGET(UILabel, labelTimer);

private:
    Routine DelayedUpdateOffer();
    std::string _product;
};
