#include "screens/store/PanelPopupStoreBundleInfo.h"

#include <algorithm>

#include "config/Localization.h"
#include "economy/ItemCategory.h"
#include "economy/store/BundleCollection.h"
#include "economy/store/Subscriptions.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/store/PanelPopupSubscriptionInfo.h"
#include "screens/store/StoreLook.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelPopupStoreBundleItemObject);
LAYOUT_CLASS(PanelPopupStoreBundleInfo);
LAYOUT_CLASS(PanelPopupStoreBundleSimple);

static std::string Description(const StoreDataItem& item, int choice) {
    bool isContainer = item.m_ItemCategory == eItemCategory::CONTAINER;
    return Localize((isContainer ? item.containerBundleNameDescList[std::size_t(choice)] : item.PackName) +
                    "_Description");
}

void PanelPopupStoreBundleItemObject::EnableItem(const ItemInfo& info, const StoreDataItem& bundle) {
    item->EnableItem(info);
    labelDesc->SetText(ItemLook::GetTitle(info));
    std::string when;
    if (SubscriptionDays(bundle) > 0 && info.Recursive) {
        int each = info.IsMoney() ? info.Value : info.Quantity;
        when = Localize("k_REWARD_RECURSIVE_TIME") + "   " +
               Localize("k_REWARD_RECURSIVE_TOTAL", each * SubscriptionDays(bundle));
    } else if (SubscriptionDays(bundle) > 0) {
        when = Localize(StoreLook::Of(bundle).runs ? "k_BUTTON_COLLECTED" : "k_RIGHT_NOW");
    }
    labelDuration->SetText(when);
}

void PanelPopupStoreBundleInfo::LoadBundle(const BundlePack& bundle, const ItemInfo&) {
    const StoreDataItem& item = *_itemStore;
    spriteBundle->SetSprite(item.m_Icon.empty() ? "BundleCommon" : item.m_Icon);
    labelDesc->SetText(Description(item, _choice));
    buttonSubscriptionInfo->SetActive(SubscriptionDays(item) > 0);

    std::vector<ItemInfo> items;
    for (const Ptr<GachaItem>& part : bundle.GetBundleItemList()) items.emplace_back(*part);
    if (StoreLook::Of(item).runs) std::ranges::stable_partition(items, &ItemInfo::Recursive);  // those still come
    ShowTiles(bundleItems, *gridItems, items.size(),
              [&](auto& tile, std::size_t i) { tile.EnableItem(items[i], item); });
}

void PanelPopupStoreBundleInfo::OnButton_Subscription_Info() { PanelPopupSubscriptionInfo::Open(_itemStore); }

// ---- only a picture ----

void PanelPopupStoreBundleSimple::LoadBundle(const BundlePack& bundle, const ItemInfo&) {
    spriteBundle->SetSprite(_itemStore->m_Icon.empty() ? "BundleCommon" : _itemStore->m_Icon);
    labelDesc->SetText(Description(*_itemStore, _choice));
    contents.clear();
    for (const Ptr<GachaItem>& part : bundle.GetBundleItemList())
        contents.emplace_back(part->m_ItemCategory, part->m_subType1, part->m_subType2, part->m_quantity);
}

void PanelPopupStoreBundleSimple::OnButton_Contents() {
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_POP_STORE_CONTENTS"), contents, false);
}
