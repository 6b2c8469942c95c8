#pragma once
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class StoreDataItem;

// What a subscription costs and how it ends, before it is bought and while it runs.
class PanelPopupSubscriptionInfo : public PopUpBase {
public:
    // `explained`: the popup that it was opened from. It comes back, unless he subscribes here.
    static void Open(const Ptr<StoreDataItem>& item, PopUpBase* explained = nullptr);
    HANDLER(OnButton_Subscribe);
    HANDLER(OnButton_Manage);  // with the store that renews it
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
