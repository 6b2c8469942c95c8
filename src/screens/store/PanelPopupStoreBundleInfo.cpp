#include <algorithm>
#include <vector>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/widgets/Theme.h"
#include "player/PlayerData.h"
#include "player/store/BundleCollection.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/PanelPopupStoreItemInfo.h"
#include "screens/store/PanelPopupSubscriptionInfo.h"
#include "screens/store/StoreLook.h"
#include "shop/Subscriptions.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuObjectivesEvents.h"

class PanelPopupStoreBundleItemObject : public engine::UIView {
public:
    void EnableItem(const ItemInfo& info, const StoreDataItem& bundle);
    HANDLER(OnButton_Select) { item->OnButton_Select(); }

protected:
    WIDGET(PanelMenuItemObject, item);
    WIDGET(UILabel, labelDesc);
    WIDGET(UILabel, labelDuration);
};

class PanelPopupStoreBundleSimple : public PanelPopupStoreItemInfo {
public:
    HANDLER(OnButton_Contents);

private:
    WIDGET(UISprite, spriteBundle);
    WIDGET(UITexture, textureRobot);
    WIDGET(UILabel, labelDesc);
    void LoadBundle(const BundlePack& bundle, const ItemInfo& info) override;

    std::vector<RewardItem> contents;
};

// The popup about a bundle, which lists its items by name.
class PanelPopupStoreBundleInfo : public PanelPopupStoreItemInfo {
public:
    HANDLER(OnButton_PassInfo);
    HANDLER(OnButton_Subscription_Info) { PanelPopupSubscriptionInfo::Open(_itemStore, this); }

private:
    WIDGET(UISprite, spriteBundle);
    WIDGET(UISprite, spriteChoice);
    WIDGET(UITexture, textureRobot);  // the robot that the bundle contains, otherwise the player's best one
    WIDGET(UILabel, labelDesc);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, buttonSubscriptionInfo);

    void LoadBundle(const BundlePack& bundle, const ItemInfo& info) override;

    std::vector<Ref<PanelPopupStoreBundleItemObject>> bundleItems;
};

LAYOUT_CLASS(PanelPopupStoreBundleItemObject);
LAYOUT_CLASS(PanelPopupStoreBundleInfo);

void PanelPopupStoreBundleInfo::OnButton_PassInfo() {
    PanelMenuObjectivesEvents::OnSeasonPassPressed(false);
    OnButton_SeasonInfo();
}
LAYOUT_CLASS(PanelPopupStoreBundleSimple);

static std::string Description(const StoreDataItem& item, int choice) {
    const std::vector<std::string>& names = item.containerBundleNameDescList;
    const bool isNamed = item.m_ItemCategory == eItemCategory::CONTAINER && std::size_t(choice) < names.size();
    return Localize((isNamed ? names[std::size_t(choice)] : item.PackName) + "_Description");
}

// The picture of one choice in a container. Empty if the choice has none of its own.
static std::string PictureOfChoice(const StoreDataItem& item, int choice) {
    const std::vector<std::string>& pictures = item.containerBundleImageList;
    const bool hasOne = item.m_ItemCategory == eItemCategory::CONTAINER && std::size_t(choice) < pictures.size();
    return hasOne ? PanelMenuStoreItem::Picture(pictures[std::size_t(choice)], "") : "";
}

static std::string RobotOf(const BundlePack& bundle) {
    for (const Ptr<GachaItem>& part : bundle.GetBundleItemList())
        if (const ItemInfo item(*part); item.IsRobot())
            return SquadLook::Portrait({eCharacterNames(item.Subtype1), eRarity(item.Subtype2)});
    return SquadLook::Portrait(PlayerData::Instance->m_bestCharacter);
}

void PanelPopupStoreBundleItemObject::EnableItem(const ItemInfo& info, const StoreDataItem& bundle) {
    item->EnableItem(info);
    labelDesc->SetText(ItemLook::GetTitle(info));
    std::string when;
    if (SubscriptionDays(bundle) > 0 && info.Recursive) {
        int each = info.IsAmount() && info.Value > 0 ? info.Value : info.Quantity;
        when = Localize("k_REWARD_RECURSIVE_TIME") + "   " +
               Localize("k_REWARD_RECURSIVE_TOTAL", each * SubscriptionDays(bundle));
    } else if (SubscriptionDays(bundle) > 0) {
        when = Localize(StoreLook::Of(bundle).runs ? "k_BUTTON_COLLECTED" : "k_RIGHT_NOW");
    }
    labelDuration->SetText(when);
}

void PanelPopupStoreBundleInfo::LoadBundle(const BundlePack& bundle, const ItemInfo&) {
    const StoreDataItem& item = *_itemStore;
    const std::string own = PanelMenuStoreItem::PictureOf(item, "BundleCommon"),
                      chosen = PictureOfChoice(item, _choice);
    const bool isChoice = objChoice->IsActive();
    SetActive(spriteBundle, !isChoice);
    spriteBundle->SetSprite(own);
    SetActive(spriteChoice, isChoice);
    spriteChoice->SetSprite(chosen.empty() ? own : chosen);
    textureRobot->SetPicture(RobotOf(bundle));
    const bool comesDaily = SubscriptionDays(item) > 0;
    labelDesc->SetText(Description(item, _choice) + (comesDaily ? "\n" + Localize("k_SUBSCRIPTION_MISSED_DAY") : ""));
    buttonSubscriptionInfo->SetActive(comesDaily);
    if (comesDaily) SetActive(buttonSeasonInfo, false);

    std::vector<ItemInfo> items;
    for (const Ptr<GachaItem>& part : bundle.GetBundleItemList()) items.emplace_back(*part);
    // While a subscription is running, the items that still come each day stand first.
    if (StoreLook::Of(item).runs) std::ranges::stable_partition(items, &ItemInfo::Recursive);
    constexpr std::size_t Few = 3;
    gridItems->maxPerLine = items.size() > Few ? 2 : 1;
    const float toFit = float(Few) / float((items.size() + 1) / 2);
    gridItems->transform().SetLocalScale(glm::vec3(items.size() > Few ? std::min(1.0f, toFit) : 1.1f));
    ShowTiles(bundleItems, *gridItems, items.size(),
              [&](auto& tile, std::size_t i) { tile.EnableItem(items[i], item); });
}

void PanelPopupStoreBundleSimple::LoadBundle(const BundlePack& bundle, const ItemInfo&) {
    const std::string picture = PictureOfChoice(*_itemStore, _choice);
    spriteBundle->SetSprite(picture.empty() ? PanelMenuStoreItem::PictureOf(*_itemStore, "BundleCommon") : picture);
    textureRobot->SetPicture(RobotOf(bundle));
    labelDesc->SetText(Description(*_itemStore, _choice));
    contents.clear();
    for (const Ptr<GachaItem>& part : bundle.GetBundleItemList())
        contents.emplace_back(part->m_ItemCategory, part->m_subType1, part->m_subType2, part->m_quantity);
}

void PanelPopupStoreBundleSimple::OnButton_Contents() {
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_POP_STORE_CONTENTS"), contents, false);
}
