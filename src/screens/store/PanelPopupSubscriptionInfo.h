#pragma once
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class StoreDataItem;

// The price and the terms of a subscription.
class PanelPopupSubscriptionInfo : public PopUpBase {
public:
    // `explained`: the popup from which this one was opened. It comes back unless the player subscribes here.
    static void Open(const Ptr<StoreDataItem>& item, PopUpBase* explained = nullptr);
    HANDLER(OnButton_Subscribe);
    HANDLER(OnButton_Manage);  // opens the platform's store, where the player can cancel the subscription
    HANDLER(OnButton_Privacy);
    HANDLER(OnButton_eula);

private:
    WIDGET(UILabel, labelInfo);
    WIDGET(SceneObject, buttonIAP);
    WIDGET(SceneObject, buttonManage);
    WIDGET(UILabel, labelIAPPrice);
    WIDGET(UISprite, spriteIAPPrice);

    void ShowPopup(const Ptr<StoreDataItem>& item);
    Ptr<StoreDataItem> _item;
    Ref<PopUpBase> _explained;
};
