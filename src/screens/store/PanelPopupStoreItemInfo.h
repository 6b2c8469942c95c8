#pragma once
#include <string>

#include "player/store/StoreDataItem.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/store/PanelMenuStorePrice.h"

// A product, explained and for sale: how many the player wants, and what they cost together. It follows what happens to
// the product meanwhile, and goes when that is no longer sold.
class PanelPopupStoreItemInfo : public PanelPopupItemInfo {
public:
    // isWanted: the player has pressed the thing, and it isn't an offer that comes by itself.
    static void Open(const Ptr<StoreDataItem>& item, const std::string& title, bool isWanted);
    static void Suggest(const StoreDataItem& item, int packs);  // in the popup that is open for it
    void ShowPopup(const Ptr<StoreDataItem>& item, const std::string& title);
    // Something that no shelf holds. The button only closes the popup; whoever opened it gives the thing.
    void ShowPopupOverride(const ItemInfo& info, const Currency& cost);
    static void TellEnded(const StoreDataItem& item);  // why its popup goes, unless he has bought it
    SceneObject* CostButton() const { return buttonCost.Get(); }

    HANDLER(OnButton_Subtract) { SetAmount(_amount - 1); }
    HANDLER(OnButton_Add) { SetAmount(_amount + 1); }
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Bonus);
    HANDLER(OnButton_LimitInfo);
    HANDLER(OnButton_PrevChoice) { Choose(-1); }
    HANDLER(OnButton_NextChoice) { Choose(1); }

protected:
    WIDGET(UISprite, spriteItem, Optional);  // a picture of its own, in place of its tile
    WIDGET(SceneObject, objTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelOffer);  // how long it is sold
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelRisen);
    WIDGET(SceneObject, objAmount);
    WIDGET(UILabel, labelAmount);
    WIDGET(UIWidget, widgetAmountSubtract);
    WIDGET(UIWidget, widgetAmountAdd);
    WIDGET(SceneObject, buttonCost);
    WIDGET(PanelMenuStorePrice, price);
    WIDGET(PanelMenuStoreQuantity, objQuantityDiscount);
    WIDGET(UILabel, labelUnavailable);
    WIDGET(SceneObject, objBonus);
    WIDGET(UISprite, objVARDO);  // it is advertised on the home screen
    WIDGET(SceneObject, objChoice);
    WIDGET(UILabel, labelChoose);
    VALUE(float, costAside, 140);  // the place of the price beside the amount

    void RefreshPopup() override;

    Ptr<StoreDataItem> _itemStore;  // the one that is shown
    int _choice = 0;                // of several bundles or products

private:
    Ptr<StoreDataItem> _offered;  // the same, or the container that it stands in
    void Choose(int step);
    void Load();
    void ShowRoom();  // for more of it
    void ShowPicture();
    void SetAmount(int amount);
    void ShowAmount(bool several);
    void ShowPrice(const StoreLook& look);  // what is free is green, as on its tile
    Routine DelayedUpdateTimer();
    std::string _title;    // that the opener has given it
    bool _runs = false;    // as a subscription, when it was loaded
    double _seenFrom = 0;  // an offer that comes by itself may come under the mouse
    int _amount = 1;
};
