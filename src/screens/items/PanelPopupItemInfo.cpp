#include "screens/items/PanelPopupItemInfo.h"

#include <algorithm>
#include <cmath>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/ItemLists.h"
#include "player/items/SeasonPass.h"
#include "player/items/TimedItems.h"
#include "player/items/Warehouse.h"
#include "player/store/BundleCollection.h"
#include "player/store/StoreDataItem.h"
#include "player/store/StoreDataManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "robots/RobotTexts.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/objectives/PanelMenuObjectivesSeason.h"
#include "screens/squad/PanelPopupClassInfo.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"

// One group of a loot case's possible contents, with its chance.
class PanelPopupItemGachaInfoObject : public engine::UIView {
public:
    static constexpr float TIME_TOGGLE = 2.75f;
    static constexpr std::size_t INIT_ITEMS = 6;

    void InitInfo(int index, const GachaItemInfoGroup& info);

private:
    void Enabled() override;
    WIDGET(SceneObject, objTitleDefault);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelProbability);
    WIDGET(SceneObject, objTitleFeatured);
    WIDGET(UIGrid, gridItems);
    WIDGETS(UILabel, labelItems);
    WIDGET(UILabel, labelPageNo);

    void ShowPage(int page);
    Routine DelayedUpdateContents();
    GachaItemInfoGroup _info;
    int _index = 0, _page = 0, contentIndexMax = 0;
    std::vector<Ref<PanelMenuItemObject>> itemObjects;
};

class PanelPopupItemGachaInfo : public PopUpBase {
public:
    void ShowPopup(const Gacha& gacha);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridContents);
    WIDGET(UIScrollView, scrollContents);
    WIDGET(SceneObject, objHidden);  // shown for a loot case that hides its chances
};

LAYOUT_CLASS(PanelPopupItemGachaInfo);
LAYOUT_CLASS(PanelPopupItemGachaInfoObject);

void PanelPopupItemGachaInfo::ShowPopup(const Gacha& gacha) {
    labelTitle->SetText(Localize("k_LOOT_" + std::string(NameOf(gacha.m_eGachaCollectionType))));
    objHidden->SetActive(gacha.HideRates);
    auto groups = gacha.HideRates ? std::vector<GachaItemInfoGroup>() : gacha.GetGachaProbabilityInfo();
    StableSort(groups, GachaItemInfoGroup::Before);
    int index = 0;
    for (const GachaItemInfoGroup& group : groups) {
        if (group.Info.empty()) continue;
        Layout::Make<PanelPopupItemGachaInfoObject>(*gridContents).InitInfo(index++, group);
    }
    gridContents->Reposition();
    scrollContents->ResetPosition();
}

void PanelPopupItemGachaInfoObject::InitInfo(int index, const GachaItemInfoGroup& info) {
    _info = info, _index = index;
    objTitleDefault->SetActive(!info.Featured);
    objTitleFeatured->SetActive(info.Featured);
    const ItemInfo& first = info.Info.front().Info;
    bool robots = first.IsRobot();
    labelTitle->SetText(ItemLists::GetItemCatName(first.Item, robots ? -1 : first.Subtype1,
                                                  robots ? info.Subtype2Shared() : first.Subtype2));
    labelProbability->SetText(FormatText("{0}%", info.Probability));
    contentIndexMax = int((info.Info.size() + INIT_ITEMS - 1) / INIT_ITEMS);
    for (std::size_t i = 0; i < INIT_ITEMS; ++i) {
        auto& tile = Layout::Make<PanelMenuItemObject>(*gridItems);
        tile.ToggleInput(false);
        itemObjects.push_back(&tile);
    }
    ShowPage(0);
    Enabled();
}

void PanelPopupItemGachaInfoObject::Enabled() {
    if (contentIndexMax > 1) RestartRoutine("DelayedUpdateContents", DelayedUpdateContents());
}

void PanelPopupItemGachaInfoObject::ShowPage(int page) {
    _page = page;
    bool withChance = _info.Featured || _info.ShowItemProbability;
    for (std::size_t i = 0; i < INIT_ITEMS; ++i) {
        std::size_t at = i + INIT_ITEMS * std::size_t(page);
        bool shown = at < _info.Info.size();
        if (shown) itemObjects[i]->EnableItem(_info.Info[at].Info);
        else itemObjects[i]->DisableItem();
        if (i < labelItems.size())
            labelItems[i]->SetText(shown && withChance ? FormatText("{0:0.##}%", _info.Info[at].Probability) : "");
    }
    labelPageNo->SetText(ItemLook::GetPage(page, contentIndexMax));
}

Routine PanelPopupItemGachaInfoObject::DelayedUpdateContents() {
    co_await Seconds(float(_index) * 0.75f);
    for (;;) {
        co_await Seconds(TIME_TOGGLE);
        ShowPage((_page + 1) % contentIndexMax);
        for (int i = 0; i < int(INIT_ITEMS); ++i)
            if (itemObjects[std::size_t(i)]->Object().IsActive()) itemObjects[std::size_t(i)]->PopIn(i);
    }
}

LAYOUT_CLASS(PanelPopupItemInfo);

using Category = eItemCategory;

[[maybe_unused]] static const bool explains = (PanelMenuItemObject::OnExplain.Add(&PanelPopupItemInfo::Open), true);

void PanelPopupItemInfo::Open(const ItemInfo& info) {
    if (info.Item == Category::NONE || !PopupManager::Instance) return;
    PopupManager::Open<PanelPopupItemInfo>().ShowPopup(info);
}

void PanelPopupItemInfo::ShowPopup(const ItemInfo& info) {
    _info = info;
    for (auto* block : {&objInfo, &objCharacter, &objContents, &buttonInfo, &objSource}) SetActive(*block, false);
    if (labelTimer) labelTimer->SetText("");
    const Warehouse& all = Warehouse::Instance();
    auto robot = info.IsRobot() ? CharMasterCollection::Instance().GetCharacter(eCharacterNames(info.Subtype1),
                                                                                eRarity(info.Subtype2), false)
                                : Ptr<CharacterDetails>();
    auto loot =
        info.Item == Category::GACHA ? all.MyGachaWarehouse->GetGachaReference(GachaType(info.Subtype1)) : Ptr<Gacha>();
    bool isBundle = info.Item == Category::ITEM_BUNDLE || info.Item == Category::CONTAINER;
    auto bundle =
        isBundle ? all.BundleCollection->GetBundlePack(info.Item == Category::CONTAINER ? info.Value : info.Subtype1)
                 : Ptr<BundlePack>();
    auto extra = bundle ? StoreDataItem::GetExtraInfo(bundle->GetBundleItemList()) : eItemInfoExtraType::NONE;
    SetActive(buttonSeasonInfo, info.Item == Category::SEASON_PASS || extra == eItemInfoExtraType::SEASON_PASS);
    if (robot) LoadCharacter(*robot);
    else if (loot) LoadGacha(*loot);
    else if (bundle) LoadBundle(*bundle, info);
    else LoadDefault(info);
    if (objItem && !_item) _item = &Layout::Make<PanelMenuItemObject>(*objItem);
    if (_item) _item->EnableItem(info), _item->ToggleInput(false);
    Filled();
}

void PanelPopupItemInfo::RefreshPopup() {
    if (pages > 1) RestartRoutine("DelayedUpdateContents", DelayedUpdateContents());
    if (_timeEnd >= 0) RestartRoutine("DelayedUpdateCustomTimer", DelayedUpdateCustomTimer(_timeEnd));
}

void PanelPopupItemInfo::LoadDefault(const ItemInfo& info) {
    labelTitle->SetText(ItemLook::GetTitle(info));
    SetActive(objInfo, true);
    if (labelInfo) labelInfo->SetText(ItemLook::GetDesc(info));
    ShowHeld(info.Quantity, info.QuantityMax);
    ShowSource(info);
    if (info.Item == Category::GACHA_REROLL)
        _timeEnd = Warehouse::Instance().MySeasonPassCollection->GetSeasonPassEndTime(eSeasonPassType(info.Subtype1));
}

void PanelPopupItemInfo::ShowHeld(int count, int most) {
    if (labelTimer && most > 1) labelTimer->SetText(Localize("k_ITEM_HELD", count, std::max(most - count, 0)));
}

static Ptr<StoreDataItem> ProductOf(const ItemInfo& info) {
    Ptr<StoreDataItem> product =
        StoreDataManager::Instance ? StoreDataManager::Instance->GetStoreDataItem(info) : nullptr;
    return product && product->GetItemValid() ? product : nullptr;
}

// Says where the player can get the item, unless this popup is open in the store. In the squad's screen, it also shows
// a button to the store if the item is sold there.
void PanelPopupItemInfo::ShowSource(const ItemInfo& info) {
    std::string source = UIManager::StateMenu() == UIManager::MenuState::STORE ? "" : ItemLook::GetSource(info);
    SetActive(objSource, !source.empty());
    if (labelSource) labelSource->SetText(source);
    SetActive(buttonStore, UIManager::StateMenu() == UIManager::MenuState::SQUAD && ProductOf(info));
}

void PanelPopupItemInfo::OnButton_Store() {
    const ItemInfo info = _info;
    PopupManager::Instance->CloseSeen();
    ShowInStore(info);
}

bool PanelPopupItemInfo::ShowInStore(const ItemInfo& info, int needed) {
    Ptr<StoreDataItem> product = ProductOf(info);
    if (!product) return false;
    const int inPack = std::max(1, product->GetQuantity());
    UIManager::Instance->ShowStoreProduct(product->m_ItemID, true, true, (needed + inPack - 1) / inPack);
    return true;
}

Routine PanelPopupItemInfo::DelayedUpdateCustomTimer(std::int64_t timeEnd) {
    for (; GameClock::Seconds() < timeEnd; co_await RealSeconds(0.25))
        if (labelTimer)
            labelTimer->SetText(
                Localize("k_UI_EVENT_ENDS", QVAsyncTimer::FormattedTime(timeEnd - GameClock::Seconds())));
    co_await EndOfFrame();
    ClosePopup(true);
}

void PanelPopupItemInfo::LoadCharacter(const CharacterDetails& robot) {
    labelTitle->SetText(ToUpper(robot.GetNameDisplay()));
    SetActive(objCharacter, true);
    SetActive(labelHero, robot.m_characterRarity == eRarity::HERO);
    ShowSource(_info);
    eCharacterColors own = robot.m_characterColors;
    if (labelClass) labelClass->SetText(RobotTexts::GetClassName(own));
    if (spriteClass) spriteClass->SetSprite(SquadLook::GetTypeSprite(own));
    for (int i = 1; i < Number(eCharacterColors::MAX); ++i) {
        int bonus = CharacterDetails::checkClassBonus(own, eCharacterColors(i));
        auto& emblem = bonus > 0 ? spriteBeats : spriteBeatenBy;
        if (bonus != 0 && emblem) emblem->SetSprite(SquadLook::GetTypeSprite(eCharacterColors(i)));
    }
    if (labelHealth) labelHealth->SetNumber(int(std::ceil(robot.m_MinHealth)));
    // The power is shown without the class bonus, which depends on the opponent.
    if (labelPower) labelPower->SetNumber(int(std::ceil(robot.m_Damage)));
}

void PanelPopupItemInfo::OnButton_Class() {
    auto robot =
        CharMasterCollection::Instance().GetCharacter(eCharacterNames(_info.Subtype1), eRarity(_info.Subtype2), false);
    if (robot) PanelPopupClassInfo::Open(robot->m_characterColors);
}

void PanelPopupItemInfo::LoadGacha(const Gacha& gacha) {
    labelTitle->SetText(ItemLook::GetTitle(_info));
    auto contents = gacha.GetGachaInfo();
    std::string heading = ItemLook::GetContents(gacha, contents);
    auto isMissing = [](const ItemInfo& robot) {
        return !PlayerData::Instance->GetOwnedCharacter(eCharacterNames(robot.Subtype1), eRarity(robot.Subtype2));
    };
    const bool isNewLater = gacha.SaysStars() && gacha.AvoidDuplicates && std::ranges::any_of(contents, isMissing) &&
                            !PlayerInventory::Instance->m_ItemsInventory->IsNewRobotCertain(gacha);
    if (isNewLater) heading = Localize("k_POP_ITEM_NEW_AFTER_COPY", heading);
    if (labelContentsGacha) labelContentsGacha->SetText(heading);
    if (labelTimer) labelTimer->SetText(PanelMenuItemObject::GetBadgeText(gacha));
    SetActive(buttonInfo, !gacha.HideRates && GameSwitches::Now().m_bLootDropRatesEnabled > 0);
    LoadContents(contents);
}

void PanelPopupItemInfo::LoadBundle(const BundlePack& bundle, const ItemInfo& info) {
    auto product = StoreDataManager::Instance ? StoreDataManager::Instance->GetStoreDataItem(info) : nullptr;
    labelTitle->SetText(Localize(product ? product->PackName : "k_REWARDS"));
    if (labelContentsGacha) labelContentsGacha->SetText(Localize("k_POP_ITEM_CONTENTS_MIN"));
    std::vector<ItemInfo> contents;
    for (const Ptr<GachaItem>& item : bundle.GetBundleItemList()) contents.emplace_back(*item);
    LoadContents(std::move(contents));
}

void PanelPopupItemInfo::LoadContents(std::vector<ItemInfo> items) {
    if (!gridContents) return;
    SetActive(objContents, true);
    ItemLists::Sort(items);
    _contents = std::move(items);
    bool isOne = _contents.size() == 1;
    if (isOne && labelContentsGacha)
        labelContentsGacha->SetText(Localize("k_POP_ITEM_CONTENTS_THIS", ItemLook::GetTitle(_contents[0])));
    if (isOne) gridContents->transform().SetLocalScale(glm::vec3(1.9f));
    if (objOnly) ShowOnlyRobot(isOne && _contents[0].IsRobot() ? &_contents[0] : nullptr);
    pages = std::max(1, int(_contents.size() + COUNT_CONTENTS - 1) / COUNT_CONTENTS);
    for (auto& arrow : {widgetContentPrev, widgetContentNext}) SetActive(arrow, pages > 1);
    ShowPage(0);
}

void PanelPopupItemInfo::ShowOnlyRobot(const ItemInfo* robot) {
    SetActive(objOnly, robot != nullptr);
    SetActive(gridContents, !robot);
    if (!robot) return;
    const auto details = CharMasterCollection::Instance().GetCharacter(eCharacterNames(robot->Subtype1),
                                                                       eRarity(robot->Subtype2), false);
    textureOnly->SetPicture(SquadLook::Portrait(details->GetCharacterTexture()));
}

void PanelPopupItemInfo::ShowPage(int page) {
    _contentPage = (page + pages) % pages;
    for (std::size_t i = 0; i < COUNT_CONTENTS; ++i) {
        std::size_t at = i + std::size_t(_contentPage * COUNT_CONTENTS);
        if (i == _contentItems.size()) AddTile(_contentItems, *gridContents);
        if (at < _contents.size()) _contentItems[i]->EnableItem(_contents[at]);
        else _contentItems[i]->DisableItem();
    }
    gridContents->Reposition();
    if (labelPageNo) labelPageNo->SetText(ItemLook::GetPage(_contentPage, pages));
}

Routine PanelPopupItemInfo::DelayedUpdateContents() {
    for (;;) {
        co_await RealSeconds(TIME_CONTENTS);
        ShowPage(_contentPage + 1);
    }
}

void PanelPopupItemInfo::OnButton_Prev() {
    ShowPage(_contentPage - 1);
    RefreshPopup();
}
void PanelPopupItemInfo::OnButton_Next() {
    ShowPage(_contentPage + 1);
    RefreshPopup();
}

void PanelPopupItemInfo::OnButton_Info() {
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(_info.Subtype1));
    if (!loot) return;
    PopupManager::Open<PanelPopupItemGachaInfo>().ShowPopup(*loot);
    PanelMenuLootEvents::OnLootChancesShownEvent(loot->m_eGachaCollectionType);
}
void PanelPopupItemInfo::OnButton_SeasonInfo() { PanelMenuObjectivesSeason::ShowSeasonInfo(); }
