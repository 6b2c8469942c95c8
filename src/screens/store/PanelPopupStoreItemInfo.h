#pragma once
#include <string>

#include "player/store/StoreDataItem.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/store/PanelMenuStorePrice.h"

// The popup that explains a product and sells it.
class PanelPopupStoreItemInfo : public PanelPopupItemInfo {
public:
    // `isWanted`: false for an offer that appears by itself.
    static void Open(const Ptr<StoreDataItem>& item, const std::string& title, bool isWanted);
    static void Suggest(const StoreDataItem& item, int packs);
    void ShowPopup(const Ptr<StoreDataItem>& item, const std::string& title);
    // Explains an item that the store doesn't sell. The button only closes the popup, and the caller gives the item.
    void ShowPopupOverride(const ItemInfo& info, const Currency& cost);
    // Says that the product is no longer sold, unless the store still shows it.
    static void TellEnded(const StoreDataItem& item);
    SceneObject* CostButton() const { return buttonCost.Get(); }

    HANDLER(OnButton_Subtract) { SetAmount(_amount - 1); }
    HANDLER(OnButton_Add) { SetAmount(_amount + 1); }
    HANDLER(OnButton_Purchase);
    HANDLER(OnButton_Bonus);
    HANDLER(OnButton_LimitInfo);
    HANDLER(OnButton_PrevChoice) { Choose(-1); }
    HANDLER(OnButton_NextChoice) { Choose(1); }

protected:
    WIDGET(UISprite, spriteItem, Optional);
    WIDGET(SceneObject, objTag);
    WIDGET(UISprite, spriteTag);
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objTimer);
    WIDGET(UILabel, labelOffer);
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
    WIDGET(UISprite, objVARDO);  // shown if the home page advertises the product
    WIDGET(SceneObject, objChoice);
    WIDGET(UILabel, labelChoose);
    VALUE(float, costAside, 140);   // x of the buy button if the player can choose a number of packs beside it
    VALUE(float, timerAside, 360);  // x of the countdown beside a tag or a choice

    void RefreshPopup() override;

    Ptr<StoreDataItem> _itemStore;
    int _choice = 0;  // index of the bundle or product that the player has chosen in a container

private:
    Ptr<StoreDataItem> _offered;  // the shown product, or the container in which it is
    void Choose(int step);
    void Load();
    void ShowRoom();  // how many of the items the player has, and how many more fit into the inventory
    void ShowPicture();
    void SetAmount(int amount);
    void PlaceTimer(bool isAside);
    void ShowAmount(bool several);
    void ShowPrice(const StoreLook& look);
    Routine DelayedUpdateTimer();
    std::string _title;    // the caller's title for the first choice; empty: the product's own
    bool _runs = false;    // the subscription was running when the popup was filled
    double _seenFrom = 0;  // time from which a press counts, because an offer may appear under the player's finger
    int _amount = 1;
};
