#include "screens/store/PanelMenuStoreItem.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "core/PerRun.h"
#include "engine/base/Log.h"
#include "engine/base/Ptr.h"
#include "engine/widgets/Theme.h"
#include "player/items/Gacha.h"
#include "player/items/ItemLists.h"
#include "player/items/RewardItem.h"
#include "player/items/Warehouse.h"
#include "player/store/BundleCollection.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/films/FilmReward.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/store/PanelPopupSubscriptionInfo.h"
#include "screens/store/StoreLook.h"
#include "shop/FilmProducts.h"
#include "shop/Subscriptions.h"
#include "shop/adverts/Adverts.h"
#include "ui/PopUpBase.h"
#include "ui/TileList.h"
#include "ui/events/PanelMenuStoreEvents.h"

// Offers gold for watching sponsors' films: some for each film, and more for all films of a week.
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
    WIDGET(SceneObject, objHas);
    void Appear() override { RestartRoutine("DelayedUpdateFilms", DelayedUpdateFilms()); }
    void ShowFilms();
    Routine DelayedUpdateFilms();

    Ptr<StoreDataItem> _item;
};

LAYOUT_CLASS(PanelPopupFreeReward);

static void Offer(UIWidget& button, bool isThere) {
    button.SetAlpha(isThere ? 1 : 0.25f);
    button.Get<UIButton>()->SetEnabled(isThere);
}

void PanelPopupFreeReward::Open(const Ptr<StoreDataItem>& item) {
    auto& popup = PopupManager::Open<PanelPopupFreeReward>();
    popup._item = item;
    popup.Filled();
}

Routine PanelPopupFreeReward::DelayedUpdateFilms() {
    for (;; co_await Seconds(1)) ShowFilms();
}

void PanelPopupFreeReward::ShowFilms() {
    Adverts::Offerwall week = Adverts::ThisWeek();
    labelVideo->SetText(FormatText("+{0}", Adverts::Brings(Adverts::PLACEMENT_FREE_GOLD)));
    labelOffer->SetText(FormatText("+{0}", week.gold));
    labelWeek->SetText(Localize("k_FREE_GOLD_WEEK", week.seen, week.all));
    Offer(*widgetVideo, GetItemAdAvailable(*_item));
    Offer(*widgetOffer, Adverts::IsOfferwallEnabled());
    objHas->SetActive(week.all > 0 && week.seen >= week.all);
}

void PanelPopupFreeReward::OnButton_Video() {
    Ptr<StoreDataItem> item = _item;
    ClosePopup(true);
    FilmReward::Earn(*item, [] { PanelMenuStoreEvents::OnStoreRefreshEvent(); });
}

void PanelPopupFreeReward::OnButton_Offers() {
    Adverts::ShowOfferWall([gold = Adverts::ThisWeek().gold](bool isLast) {
        if (!isLast) return;
        FilmReward::Give({RewardItem(eCurrency::Gold, gold)});
        PanelMenuStoreEvents::OnStoreRefreshEvent();
    });
}

LAYOUT_CLASS(PanelMenuStoreItem);

using Category = eItemCategory;

namespace {

Ptr<Gacha> CaseIn(const StoreDataItem& item) {
    if (item.m_ItemCategory != Category::GACHA) return nullptr;
    return Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(item.m_subType1));
}

}  // namespace

bool PanelMenuStoreItem::IsTall(const StoreDataItem& item) {
    Ptr<Gacha> loot = CaseIn(item);
    if (item.m_IsSimpleDisplay) return true;
    // Of loot cases, only those with nothing but robots are tall.
    std::size_t robots = loot ? StoreLook::RobotsIn(*loot).size() : 0;
    return loot ? robots > 0 && robots == loot->GetGachaInfo().size()
                : item.m_ItemCategory == Category::ITEM_BUNDLE || item.IsContainer();
}

Ptr<StoreDataItem> PanelMenuStoreItem::Sold(const std::string& productId) const {
    if (_item->GetItemMatch(productId)) return _item;
    auto choice = std::ranges::find(_item->m_Choices, productId, [](const auto& product) { return product->m_ItemID; });
    return choice == _item->m_Choices.end() ? nullptr : *choice;
}

const char* PanelMenuStoreItem::LayoutOf(const StoreDataItem& item) {
    if (item.m_IsSimpleDisplay) return "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemSimpleObject";
    if (!IsTall(item))
        return CaseIn(item) ? "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemCaseObject"
                            : "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemObject";
    if (item.IsContainer()) return "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemContainerObject";
    return item.m_ItemCategory == Category::GACHA ? "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemGachaObject"
                                                  : "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemOfferObject";
}

void PanelMenuStoreItem::EnableItem(const Ptr<StoreDataItem>& item, int indexDisplay) {
    _item = item;
    contents.clear();
    widgetInfo->Object().name = item->m_ItemID;
    Object().SetActive(true);
    LoadIcon();
    SetActive(objBonus, item->IsValidBonusReward());
    SetActive(objVARDO, item->IsAdvertised());
    UpdateItem(StoreCustomer::Now());
    if (PageCount() > 1) RestartRoutine("DelayedUpdateContents", DelayedUpdateContents(indexDisplay));
}

void PanelMenuStoreItem::UpdateItem(const StoreCustomer& customer) {
    if (_pictures != Theme::Version() || _isForAFilm != IsForAFilm() || _quantity != _item->GetQuantity(customer))
        LoadIcon();
    if (!choiceObjects.empty()) ShowChoice();
    StoreLook look = StoreLook::Of(*_item, 1, customer);
    if (_isForAFilm) {  // the product is paid by watching a sponsor's film, so the button has no price
        // For gold, a popup lets the player choose between two kinds of films.
        const bool isChoice = _item->IsOnlyForFilms() && _item->IsMoney();
        look.price = Localize(isChoice ? "k_BUTTON_COLLECT" : "k_BUTTON_FREE");
        look.priceIcon = isChoice ? "" : "IconFilm";
        look.priceBefore.clear(), look.left.clear();
        if (!isChoice && GetItemAdAvailable(*_item)) look.again.clear();
    }
    labelName->SetText(look.title);
    if (SubscriptionDays(*_item) > 0 && !look.runs) look.left.clear();
    std::string tag = look.tagAlt.empty() ? look.tag : look.tag + " " + look.tagAlt;
    // The tile has one place for a countdown or the purchase limit. If it has both, the limit stands on the tag.
    if (!look.left.empty() && !look.ends.empty()) tag = look.left;
    labelTag->SetText(tag);
    spriteTag->SetWidth(labelTag->PrintedSize().x + 40);
    objTag->SetActive(!tag.empty());
    labelLimit->SetText(look.left);
    labelTimer->SetText(look.ends);
    objTimer->SetActive(!look.ends.empty());
    SetActive(labelLimit, look.ends.empty());
    labelLocked->SetText(look.lock);
    objLocked->SetActive(!look.lock.empty());
    lockedWidget->SetAlpha(look.lock.empty() ? 1.0f : 0.25f);
    price->Show(look);
    if (objQuantityDiscount) objQuantityDiscount->Show(look);
    bool gift = _isForAFilm || (look.isFree && look.canBuy);
    spriteButton->SetSprite(gift ? "ButtonGreen" : "ButtonBlue");
    objButton->SetActive(look.again.empty() && look.lock.empty());
    objUnavailable->SetActive(!look.again.empty());
    labelLimitResetTime->SetText(look.again);
}

std::string PanelMenuStoreItem::Picture(const std::string& name, const char* common) {
    if (name.empty()) return common;
    if (Theme::FindSprite(name)) return name;
    static PerRun<std::set<std::string>> told;
    if (name.find("://") == name.npos && told.insert(name).second) Log::Error("Store", "there is no picture {}", name);
    return common;
}
std::string PanelMenuStoreItem::PictureOf(const StoreDataItem& item, const char* common) {
    return Picture(item.m_Icon, common);
}

void PanelMenuStoreItem::LoadIcon() {
    _pictures = Theme::Version(), _isForAFilm = IsForAFilm();
    _quantity = _item->GetQuantity();
    if (itemObject) {
        const std::string picture = _item->IsRobot() ? "" : PictureOf(*_item, "");
        const bool isAlone = !picture.empty() && _item->IsMoney();
        SetActive(spriteIconStore, isAlone);
        if (isAlone) spriteIconStore->SetSprite(picture);
        ItemInfo info(*_item);
        if (_isForAFilm)
            info = ItemInfo(
                RewardItem(info.Item, info.Subtype1, info.Subtype2, Adverts::Brings(GetItemAdPlacement(*_item))));
        itemObject->EnableItem(info);
        itemObject->ShowPicture(picture);
        SetActive(itemObject, !isAlone);
    }
    if (spriteGacha) LoadGacha();
    if (spriteIcon) LoadBundle();
}

void PanelMenuStoreItem::LoadGacha() {
    Ptr<Gacha> loot = CaseIn(*_item);
    if (!loot) return;
    const std::string own = PictureOf(*_item, "");
    ItemLook::ShowLoot(*spriteGacha, spriteGachaOverlay.Get(), own.empty() ? loot->Picture() : LootPicture{own});
    const bool needsKeys = loot->m_UsesOnlySharedKeys;
    SetActive(spriteItemBadge, own.empty() && (needsKeys || loot->AvailableForReRoll));
    if (spriteItemBadge) spriteItemBadge->SetSprite(loot->AvailableForReRoll ? "ItemBadgeReroll" : "ItemBadgeKey");
    contents = textureRobot ? StoreLook::RobotsIn(*loot) : loot->GetGachaInfo();
    if (!textureRobot) ItemLists::Sort(contents);
    labelContents->SetText(ItemLook::GetContents(*loot, contents));
    ShowPage(0);
}

std::size_t PanelMenuStoreItem::PageCount() const {
    return textureRobot ? contents.size() : (contents.size() + std::size_t(maxContents) - 1) / std::size_t(maxContents);
}
void PanelMenuStoreItem::ShowPage(std::size_t page) {
    if (page >= PageCount()) return;
    _page = page;
    labelPageNo->SetText(PageCount() > 1 ? FormatText("{0}/{1}", page + 1, PageCount()) : "");
    if (textureRobot) return ShowRobot(contents[page]);
    auto first = contents.begin() + std::ptrdiff_t(page) * maxContents;
    std::vector<ItemInfo> shown(first, first + std::min<std::ptrdiff_t>(maxContents, contents.end() - first));
    PanelMenuItemObject::ShowSmallItems(*gridContents, shown);
}

void PanelMenuStoreItem::LoadBundle() {
    spriteIcon->SetSprite(PictureOf(*_item, "BundleCommon"));
    if (labelContents) labelContents->SetText(Explanation());
    if (!gridContents) return;
    std::vector<ItemInfo> bundle = Contents();
    if (_item->IsContainer()) return LoadChoices(bundle);
    // While a subscription is running, the items that still come each day stand first.
    if (StoreLook::Of(*_item).runs) std::ranges::stable_partition(bundle, &ItemInfo::Recursive);
    std::size_t count = bundle.size();
    gridContents->maxPerLine = count == 4 ? 2 : std::max(3, int(count + 1) / 2);
    gridContents->transform().SetLocalScale(glm::vec3(count == 1 ? 2.0f
                                                      : count > 3
                                                          ? 1.1f * 3 / std::max(3.0f, float(gridContents->maxPerLine))
                                                          : 1.3f));
    PanelMenuItemObject::ShowSmallItems(*gridContents, bundle);
}

// A container lets the player choose one of several products. Each choice is a button, and the chosen one is named and
// sold.
void PanelMenuStoreItem::LoadChoices(const std::vector<ItemInfo>& choices) {
    for (std::size_t i = 0; i < choices.size(); ++i) {
        if (i == choiceObjects.size())
            AddTile(choiceObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemChoiceObject", *gridContents);
        choiceObjects[i]->EnableItem(choices[i]);
        choiceObjects[i]->onSelect = [this, i](const ItemInfo&) {
            _item->selectedContainerBundle = int(i);
            UpdateItem(StoreCustomer::Now());
            return true;
        };
    }
    constexpr float Usual = 1.06f;
    gridContents->maxPerLine = std::max(3, int(choices.size() + 1) / 2);
    gridContents->transform().SetLocalScale(glm::vec3(Usual * 3 / float(gridContents->maxPerLine)));
    gridContents->Reposition();
}
void PanelMenuStoreItem::ShowBanner(std::size_t choice) {
    const std::vector<std::string>& pictures = _item->containerBundleBannerImageList;
    if (choice >= pictures.size() || pictures[choice].empty()) return;
    choiceObjects[choice]->ShowPicture(Picture(pictures[choice], "BundleCommon"));
}
void PanelMenuStoreItem::ShowChoice() {
    using Frame = PanelMenuItemObject::eItemFrame;
    const int choice = _item->selectedContainerBundle;
    for (std::size_t i = 0; i < choiceObjects.size(); ++i) {
        choiceObjects[i]->SetFrame(int(i) == choice ? Frame::TITLE : Frame::DEFAULT);
        ShowBanner(i);
    }
    if (Ptr<StoreDataItem> chosen = StoreDataItem::Chosen(_item, choice))
        labelContents->SetText(Explanation() + ": " + StoreLook::GetTitle(*chosen, choice));
}

std::vector<ItemInfo> PanelMenuStoreItem::Contents() const {
    std::vector<ItemInfo> held;
    const BundleCollection& bundles = *Warehouse::Instance().BundleCollection;
    for (const Ptr<StoreDataItem>& choice : _item->m_Choices) held.emplace_back(*choice);
    for (int choice = 0; choice < int(_item->containerBundleList.size()); ++choice) {
        auto pack = bundles.GetBundlePack(_item->containerBundleList[std::size_t(choice)]);
        // An empty choice keeps its place, so that the positions of the others stay right.
        const bool isEmpty = !pack || pack->GetBundleItemList().empty();
        held.push_back(isEmpty ? _item->Info(choice) : ItemInfo(*pack->GetBundleItemList().front()));
    }
    // Only for bundles m_subType1 is the number of a bundle.
    const bool isBundle = _item->m_ItemCategory == Category::ITEM_BUNDLE;
    if (auto pack = isBundle ? bundles.GetBundlePack(_item->m_subType1) : nullptr)
        for (const Ptr<GachaItem>& item : pack->GetBundleItemList()) held.emplace_back(*item);
    if (held.empty() && _item->m_Icon.empty()) held.emplace_back(*_item);
    return held;
}

std::string PanelMenuStoreItem::Explanation() const {
    if (_item->IsContainer()) return Localize("k_CONTAINER_CHOOSE_OFFER", _item->ChoiceCount());
    if (int days = SubscriptionDays(*_item)) return Localize("k_UI_STORE_EACH_DAY", days);
    bool isPass = _item->m_ItemCategory == Category::SEASON_PASS;
    return isPass ? ItemLook::GetDesc(ItemInfo(*_item)) : "";
}

void PanelMenuStoreItem::ShowRobot(const ItemInfo& info) {
    auto robot =
        CharMasterCollection::Instance().GetCharacter(eCharacterNames(info.Subtype1), eRarity(info.Subtype2), false);
    if (!robot) return;
    textureRobot->SetPicture(SquadLook::Portrait(robot->GetCharacterIcon()));
    labelRobot->SetText(robot->GetNameDisplay());
    int stars = robot->GetCharacterStars();
    spriteRarity->SetColor(Theme::GetColor(stars > 0 ? fmt::format("frame{}Low", stars) : "cyan"));
    RobotHead::ShowStars(stars, *gridStars, spriteStars);
}

// Shows the pages of the tile's contents in turn. Neighbouring tiles turn their pages at different times.
Routine PanelMenuStoreItem::DelayedUpdateContents(int indexDisplay) {
    co_await RealSeconds(float(indexDisplay) * 0.75f);
    while (true) {
        co_await RealSeconds(TIME_CONTENTS);
        ShowPage((_page + 1) % PageCount());  // counts the pages again, because the tile's content may have changed
        if (textureRobot) continue;
        int place = 0;
        for (SceneObject* tile : gridContents->Object().Children())
            if (tile->IsActive()) tile->Get<PanelMenuItemObject>()->PopIn(place++);
    }
}

bool PanelMenuStoreItem::IsForAFilm() const {
    return !onPurchase && (_item->IsOnlyForFilms() || GetItemAdAvailable(*_item));
}

// Shows the sponsor's film that pays for the product. For gold there are two kinds of films, so a popup lets the player
// choose.
void PanelMenuStoreItem::ShowFilm() {
    if (_item->IsOnlyForFilms() && _item->IsMoney()) return PanelPopupFreeReward::Open(_item);
    FilmReward::Earn(*_item, [] { PanelMenuStoreEvents::OnStoreRefreshEvent(); });
}

// Explains the product, even if it isn't available yet, because the popup says why. Products that can only be had for a
// film have no such popup.
void PanelMenuStoreItem::OnButton_Info() {
    if (_item && onPurchase) return PanelMenuItemObject::OnExplain(ItemInfo(*_item));
    if (_item && _item->IsOnlyForFilms()) return ShowFilm();
    if (_item) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(_item, false, "");
}

void PanelMenuStoreItem::OnButton_Bonus() {
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_BONUS_REWARDS"), _item->bonusRewardList, false);
}

void PanelMenuStoreItem::OnButton_Purchase() {
    if (!_item) return;
    if (onPurchase) return onPurchase();
    if (IsForAFilm()) return ShowFilm();
    const StoreLook look = StoreLook::Of(*_item);
    const bool asks = (_item->m_PopupItem || _item->IsContainer() || look.runs) && !look.collects;
    // The terms of a subscription are shown when the player buys it in this popup.
    if (asks) PanelMenuStoreEvents::OnStoreAttemptInfoEvent(_item, false, "");
    else if (_item->m_PurchaseType == QVPurchaseType::SUBSCRIPTION && !look.runs)
        PanelPopupSubscriptionInfo::Open(_item);
    else PanelMenuStoreEvents::OnStoreAttemptPurchaseEvent(_item, 1);
}
