#pragma once
#include <string>

#include "economy/store/StoreDataItem.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/store/PanelMenuStorePrice.h"

// A product, explained and for sale: how many the player wants, and what they cost together. It follows what happens to
// the product meanwhile, and goes when that is no longer sold.
class PanelPopupStoreItemInfo : public PanelPopupItemInfo {
public:
    static void Open(const Ptr<StoreDataItem>& item, const std::string& title = {});
    void ShowPopup(const Ptr<StoreDataItem>& item, const std::string& title);

    HANDLER(OnButton_Subtract);
    HANDLER(OnButton_Add);
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Bonus);

protected:
    WIDGET(SceneObject, objTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelOffer);  // how long it is sold
    WIDGET(UILabel, labelLimit);
    WIDGET(SceneObject, objAmount);
    WIDGET(UILabel, labelAmount);
    WIDGET(UIWidget, widgetAmountSubtract);
    WIDGET(UIWidget, widgetAmountAdd);
    WIDGET(SceneObject, buttonCost);
    WIDGET(PanelMenuStorePrice, price);
    WIDGET(UILabel, labelUnavailable);
    WIDGET(SceneObject, objBonus);

    void RefreshPopup() override;

    Ptr<StoreDataItem> _itemStore;
    int _choice = 0;  // of several bundles
    void Load();

private:
    void SetAmount(int amount);
    Routine DelayedUpdateTimer();
    int _amount = 1;
};
