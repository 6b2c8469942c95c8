#pragma once
#include <vector>

#include "screens/items/PanelMenuItemObject.h"
#include "screens/store/PanelPopupStoreItemInfo.h"

// One thing of a bundle. Those of a subscription come each day, or only at its beginning.
class PanelPopupStoreBundleItemObject : public engine::UIView {
public:
    void EnableItem(const ItemInfo& info, const StoreDataItem& bundle);

protected:
    WIDGET(PanelMenuItemObject, item);
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelDuration);
};

// A bundle that speaks for itself: its picture, and its things behind a button.
class PanelPopupStoreBundleSimple : public PanelPopupStoreItemInfo {
public:
    HANDLER(OnButton_Contents);

protected:
    WIDGET(UISprite, spriteBundle);
    WIDGET(UILabel, labelDesc);
    void LoadBundle(const BundlePack& bundle, const ItemInfo& info) override;

private:
    std::vector<RewardItem> contents;
};

// Several things for one price, each told by its name. Of some bundles the player chooses one.
class PanelPopupStoreBundleInfo : public PanelPopupStoreItemInfo {
public:
    HANDLER(OnButton_Subscription_Info);

protected:
    WIDGET(UISprite, spriteBundle);
    WIDGET(UILabel, labelDesc);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, buttonSubscriptionInfo);

    void LoadBundle(const BundlePack& bundle, const ItemInfo& info) override;

private:
    std::vector<Ref<PanelPopupStoreBundleItemObject>> bundleItems;
};
