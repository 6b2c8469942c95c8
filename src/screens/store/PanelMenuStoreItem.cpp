#include "screens/store/PanelMenuStoreItem.h"

#include <algorithm>

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "economy/Gacha.h"
#include "economy/Warehouse.h"
#include "economy/store/BundleCollection.h"
#include "screens/events/PanelMenuStoreEvents.h"
#include "screens/items/ItemLists.h"
#include "screens/store/StoreLook.h"
#include "ui/SquadLook.h"

LAYOUT_CLASS(PanelMenuStoreItem);

using Category = eItemCategory;

namespace {

Ptr<Gacha> CaseIn(const StoreDataItem& item) {
    if (item.m_ItemCategory != Category::GACHA) return nullptr;
    return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(item.m_subType1));
}

std::vector<ItemInfo> RobotsIn(const Gacha& loot) {
    std::vector<ItemInfo> robots = loot.GetGachaInfo();
    std::erase_if(robots, [](const ItemInfo& info) { return info.Item != Category::CHARACTERS; });
    std::ranges::stable_sort(robots, std::greater(), &ItemInfo::Subtype2);
    return robots;
}

}  // namespace

bool PanelMenuStoreItem::IsTall(const StoreDataItem& item) {
    Ptr<Gacha> loot = CaseIn(item);
    if (item.m_IsSimpleDisplay) return true;
    return loot ? !RobotsIn(*loot).empty() : item.m_ItemCategory == Category::ITEM_BUNDLE || item.IsContainer();
}

Ptr<StoreDataItem> PanelMenuStoreItem::Sold(const std::string& productId) const {
    if (_item->GetItemMatch(productId)) return _item;
    auto choice = std::ranges::find(_item->m_Choices, productId, [](const auto& product) { return product->m_ItemID; });
    return choice == _item->m_Choices.end() ? nullptr : *choice;
}

const char* PanelMenuStoreItem::LayoutOf(const StoreDataItem& item) {
    if (item.m_IsSimpleDisplay) return "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemSimpleObject";
    if (!IsTall(item)) return "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemObject";
    return item.m_ItemCategory == Category::GACHA ? "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemGachaObject"
                                                  : "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemOfferObject";
}

void PanelMenuStoreItem::EnableItem(const Ptr<StoreDataItem>& item, int indexDisplay) {
    _item = item;
    robots.clear();
    widgetInfo->Object().name = item->m_ItemID;
    Object().SetActive(true);
    LoadIcon();
    SetActive(objBonus, item->IsValidBonusReward());
    UpdateItem(StoreCustomer::Now());
    if (robots.size() > 1) RestartRoutine("DelayedUpdateContents", DelayedUpdateContents(indexDisplay));
}

void PanelMenuStoreItem::UpdateItem(const StoreCustomer& customer) {
    StoreLook look = StoreLook::Of(*_item, 1, customer);
    labelName->SetText(look.title);
    labelTag->SetText(look.tagAlt.empty() ? look.tag : look.tag + " " + look.tagAlt);
    spriteTag->SetWidth(labelTag->PrintedSize().x + 40);
    objTag->SetActive(!look.tag.empty());
    labelLimit->SetText(_item->m_inhouseSubscription && !look.runs ? "" : look.left);
    labelTimer->SetText(look.ends);
    objTimer->SetActive(!look.ends.empty());
    SetActive(labelLimit, look.ends.empty());
    labelLocked->SetText(look.lock);
    objLocked->SetActive(!look.lock.empty());
    lockedWidget->SetAlpha(look.lock.empty() ? 1.0f : 0.25f);
    price->Show(look);
    bool gift = look.priceIcon.empty() && look.canBuy;
    spriteButton->SetSprite(gift ? "ButtonGreen" : "ButtonBlue");
    objButton->SetActive(look.again.empty() && look.lock.empty());
    objUnavailable->SetActive(!look.again.empty());
    labelLimitResetTime->SetText(Localize("k_LIMIT_RESET_IN") + " " + look.again);
}

// ---- the picture ----

void PanelMenuStoreItem::LoadIcon() {
    if (itemObject) {
        bool hasPicture = !_item->m_Icon.empty();
        SetActive(spriteIconStore, hasPicture);
        if (hasPicture) spriteIconStore->SetSprite(_item->m_Icon);
        itemObject->EnableItem(ItemInfo(*_item));
        SetActive(itemObject, !hasPicture);
    }
    if (spriteGacha) LoadGacha();
    if (spriteIcon) LoadBundle();
}

void PanelMenuStoreItem::LoadGacha() {
    Ptr<Gacha> loot = CaseIn(*_item);
    if (!loot) return;
    ItemLook::ShowCase(*spriteGacha, spriteGachaOverlay.Get(), *loot);
    SetActive(spriteGachaOverlay, !loot->m_Path2DOverlay1.empty());
    robots = RobotsIn(*loot);
    if (!robots.empty()) ShowRobot(0);
}

void PanelMenuStoreItem::LoadBundle() {
    spriteIcon->SetSprite(_item->m_Icon.empty() ? "BundleCommon" : _item->m_Icon);
    if (labelContents) labelContents->SetText(Explanation());
    if (!gridContents) return;
    std::vector<ItemInfo> contents = Contents();
    std::size_t count = contents.size();
    gridContents->maxPerLine = count == 4 ? 2 : 3;
    gridContents->transform().SetLocalScale(glm::vec3(count == 1 ? 2.0f : count > 3 ? 1.1f : 1.3f));
    PanelMenuItemObject::ShowSmallItems(*gridContents, contents);
}

// Of a container one thing of each choice.
std::vector<ItemInfo> PanelMenuStoreItem::Contents() const {
    std::vector<ItemInfo> contents;
    const BundleCollection& bundles = *Warehouse::Instance().BundleCollection;
    for (const Ptr<StoreDataItem>& choice : _item->m_Choices) contents.emplace_back(*choice);
    for (int bundle : _item->containerBundleList)
        if (auto pack = bundles.GetBundlePack(bundle); pack && !pack->GetBundleItemList().empty())
            contents.emplace_back(*pack->GetBundleItemList().front());
    if (auto pack = _item->IsContainer() ? nullptr : bundles.GetBundlePack(_item->m_subType1))
        for (const Ptr<GachaItem>& item : pack->GetBundleItemList()) contents.emplace_back(*item);
    return contents;
}

std::string PanelMenuStoreItem::Explanation() const {
    if (_item->IsContainer()) return Localize("k_CONTAINER_CHOOSE_OFFER", _item->ChoiceCount());
    if (_item->m_inhouseSubscription) return Localize("k_UI_STORE_EACH_DAY", _item->m_inhouseSubscriptionDays);
    bool isPass = _item->m_ItemCategory == Category::SEASON_PASS;
    return isPass ? ItemLook::GetDesc(ItemInfo(*_item)) : "";
}

void PanelMenuStoreItem::ShowRobot(std::size_t index) {
    auto robot = CharMasterCollection::Instance().GetCharacter(eCharacterNames(robots[index].Subtype1),
                                                               eRarity(robots[index].Subtype2), false);
    if (!robot) return;
    textureRobot->SetPicture("03_UI_Assets/TexturesUI/Characters/" + robot->GetCharacterIcon());
    labelRobot->SetText(robot->GetNameDisplay());
    int stars = robot->GetCharacterStars();
    for (int i = 0; i < int(spriteStars.size()); ++i) SetActive(spriteStars[std::size_t(i)], i < stars);
    gridStars->Reposition();
}

// Tiles that stand side by side don't change together.
Routine PanelMenuStoreItem::DelayedUpdateContents(int indexDisplay) {
    co_await RealSeconds(float(indexDisplay) * 0.75f);
    for (std::size_t index = 1;; index = (index + 1) % robots.size()) {
        co_await RealSeconds(TIME_CONTENTS);
        engine::TweenAlpha::Begin(&textureRobot->Object(), 0.2f, 0);
        co_await RealSeconds(0.2f);
        ShowRobot(index);
        engine::TweenAlpha::Begin(&textureRobot->Object(), 0.2f, 1);
    }
}

// ---- buttons ----

void PanelMenuStoreItem::OnButton_Info() {
    if (_item && !onPurchase) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(_item, false, "");
}

void PanelMenuStoreItem::OnButton_Purchase() {
    if (!_item) return;
    if (onPurchase) return onPurchase();
    bool asks = (_item->m_PopupItem || _item->IsContainer()) && !StoreLook::Of(*_item).collects;
    if (asks) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(_item, false, "");
    else PanelMenuStoreEvents::OnStoreAttemptPurchaseEvent(_item, 1);
}
