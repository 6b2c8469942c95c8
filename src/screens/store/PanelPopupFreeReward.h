#pragma once
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class StoreDataItem;

// Gold for films: some for each, and more for all those of a week.
class PanelPopupFreeReward : public PopUpBase {
public:
    static void Open(const Ptr<StoreDataItem>& item);
    HANDLER(OnButton_Video);
    HANDLER(OnButton_Offers);

private:
    WIDGET(UIWidget, widgetVideo);
    WIDGET(UILabel, labelVideo);
    WIDGET(UIWidget, widgetOffer);
    WIDGET(UILabel, labelOffer);
    WIDGET(UILabel, labelWeek);
    void Appear() override;

    Ptr<StoreDataItem> _item;
};
