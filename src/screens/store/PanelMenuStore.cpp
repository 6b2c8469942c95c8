#include "screens/store/PanelMenuStore.h"

#include <algorithm>
#include <set>
#include <utility>

#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UISteady.h"
#include "fight/menu/MenuManagerEvents.h"
#include "platform/native/QVBillingClient.h"
#include "player/MaterialNeed.h"
#include "player/PlayerData.h"
#include "player/items/ItemInfo.h"
#include "player/offers/OfferManager.h"
#include "player/store/StoreDataManager.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/menu/PanelMenuSubNavigationObject.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/PanelPopupStoreItemInfo.h"
#include "screens/store/StoreLook.h"
#include "screens/store/StoreOffers.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/MenuEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/widgets/NewsBadge.h"

class PanelMenuStoreNavObject : public PanelMenuSubNavigationObject {
public:
    void OnButton_Select() override;
};

// A group of products: their title, and their tiles from left to right.
class PanelMenuStoreGroupObject : public engine::UIView {
public:
    void EnableGroup(const StoreSectionGroup& group, const std::vector<Ptr<StoreDataItem>>& items, float offset);
    void DisableGroup() { Object().SetActive(false); }
    float Width() const { return _width; }
    const std::vector<Ref<PanelMenuStoreItem>>& Tiles() const { return tiles; }
    // Distance of the tile's middle from the left end of all groups.
    float CenterOf(const PanelMenuStoreItem& tile) const;

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(SceneObject, objItems);
    WIDGET(SceneObject, spriteDivider);
    VALUE(float, space, 14);  // distance between tiles
    VALUE(float, after, 24);  // free space to the right of the group

    std::vector<Ref<PanelMenuStoreItem>> tiles;
    float _width = 0;
};

LAYOUT_CLASS(PanelMenuStoreGroupObject);

void PanelMenuStoreGroupObject::EnableGroup(const StoreSectionGroup& group,
                                            const std::vector<Ptr<StoreDataItem>>& items, float offset) {
    // The group must be active before its tiles are made, because they start their animations at once.
    Object().SetActive(true);
    for (auto& tile : tiles) Destroy(&tile->Object());
    tiles.clear();
    float x = 0;
    bool below = false;  // true: the last tile is small, and has room for another small one below it
    for (const Ptr<StoreDataItem>& item : items) {
        auto* tile = Layout::Create<PanelMenuStoreItem>(PanelMenuStoreItem::LayoutOf(*item), objItems.Get());
        if (!tile) continue;
        auto* root = tile->Get<UIWidget>();
        bool tall = PanelMenuStoreItem::IsTall(*item);
        if (below && tall) x += tiles.back()->Get<UIWidget>()->Width() + space, below = false;
        float y = below ? -(root->Height() + space) : 0;
        root->SetPlace({x + root->Width() / 2, y - root->Height() / 2});
        if (tall || below) x += root->Width() + space;
        below = !tall && !below;
        tile->EnableItem(item, int(tiles.size()));
        tiles.push_back(tile);
    }
    if (below) x += tiles.back()->Get<UIWidget>()->Width() + space;
    _width = x + after;
    labelTitle->SetText(Localize(group.m_StoreGroupID));
    spriteDivider->SetActive(offset > 0);
    transform().SetLocalPosition({offset, transform().LocalPosition().y, 0});
}

float PanelMenuStoreGroupObject::CenterOf(const PanelMenuStoreItem& tile) const {
    return transform().LocalPosition().x + tile.transform().LocalPosition().x;
}

LAYOUT_CLASS(PanelMenuStore);
LAYOUT_CLASS(PanelMenuStoreNavObject);

namespace {

StoreDataManager& Goods() { return *StoreDataManager::Instance; }

void BringToMiddle(UIScrollView& view, float place) {
    view.InvalidateBounds();
    float window = view.Panel().ClipRect().Width(), room = view.Bounds().Width() - window;
    if (room > 0) view.SetDragAmount(std::clamp((place - window / 2) / room, 0.0f, 1.0f), 0);
}

// Scrolls to the start if the tile is visible from there, or else to the tile.
void BringIntoView(UIScrollView& view, float middle, float width) {
    const bool isSeen = middle + width / 2 <= view.Panel().ClipRect().Width();
    BringToMiddle(view, isSeen ? 0 : middle);
}

bool IsSoldOut(const Ptr<StoreDataItem>& item, const StoreCustomer& customer) {
    return item->GetState(customer).unitsLeft == 0;
}

Ptr<StoreDataItem> FirstForSale(eItemCategory category, int subType1) {
    auto rank = [&](const StoreDataItem& item) {
        const bool isThere = item.GetState(StoreCustomer::Now()).unitsLeft != 0;
        const bool isOffer = subType1 < 0 && Goods().GetStoreSection(item.m_ItemID) == Goods().GetStoreSectionOffer();
        return 1 + (isThere ? 2 : 0) + (isOffer ? 0 : 1);
    };
    Ptr<StoreDataItem> found;
    int best = 0;
    Goods().ForEachItem([&](const Ptr<StoreDataItem>& item) {
        if (!item->GetItemMatch(category, subType1) || !item->GetItemValid()) return;
        if (const int now = rank(*item); now > best) best = now, found = item;
    });
    return found;
}

// The store's section number `state` if it has products, or else another section that has some.
int SectionFrom(int state, eStoreDisplay display) {
    if (state < 0) return Goods().GetStoreSectionDefault(display);
    for (int from : {state, 0})
        for (int i = from; Goods().GetStoreSectionData(i); ++i)
            if (Goods().GetStoreSectionValid(i, display)) return i;
    return Goods().GetStoreSectionDefault(display);
}

// The cheapest product with the same content for the same currency. The store may sell an item twice, and cheaper among
// its offers.
Ptr<StoreDataItem> AsOffered(const Ptr<StoreDataItem>& item) {
    ItemInfo wanted(*item);
    Currency price = item->GetTotalCost(1);  // price of the next pack; some prices rise with each purchase
    if (wanted.Item == eItemCategory::ITEM_BUNDLE || item->IsContainer()) return item;
    Ptr<StoreDataItem> cheapest = item;
    Goods().ForEachItem([&](const Ptr<StoreDataItem>& other) {
        if (other->IsOnlyForFilms() || other->GetQuantity() != item->GetQuantity() || !wanted.Equals(ItemInfo(*other)))
            return;
        Currency cost = other->GetTotalCost(1);
        bool isCheaper = cost.Type == price.Type && cost.Amount < price.Amount;
        if (isCheaper && other->GetItemValid() && StoreLook::Of(*other).canBuy) price = cost, cheapest = other;
    });
    return cheapest;
}

using Rows = std::vector<std::vector<Ptr<StoreDataItem>>>;  // products by group

bool SameGoods(const Rows& a, const Rows& b) {
    auto sameItem = [](const auto& x, const auto& y) { return x->m_ItemID == y->m_ItemID; };
    return std::ranges::equal(a, b, [&](auto& x, auto& y) { return std::ranges::equal(x, y, sameItem); });
}

void KeepChoices(const Rows& before, const Rows& now) {
    for (auto& items : now)
        for (auto& item : items)
            for (auto& group : before)
                for (auto& old : group)
                    if (old->m_ItemID == item->m_ItemID && old->selectedContainerBundle < item->ChoiceCount())
                        item->selectedContainerBundle = old->selectedContainerBundle;
}

}  // namespace

void PanelMenuStoreNavObject::OnButton_Select() {
    PanelMenuStoreEvents::OnStoreSubNavigationEvent(Index(), eStoreDisplay::NONE, false);
}

void PanelMenuStore::InitializePanel() {
    InitNav();
    OnStoreSubNavigationEvent.Add(this, [this](int section, eStoreDisplay display, bool instant) {
        if (instant || !InTransition()) OnStoreSubNavigation(section, display);
    });
    OnStoreCategoryNavigationEvent.Add(this, [this](eItemCategory item, int subType1, bool instant, bool popup) {
        if (Ptr<StoreDataItem> found = FirstForSale(item, subType1); found && (instant || !InTransition()))
            Seek(found->m_ItemID, popup, true);
    });
    OnStoreProductNavigationEvent.Add(
        this, [this](const std::string& product, bool instant, bool popup, bool isAsked, int packs) {
            if (instant || !InTransition()) Seek(product, popup, isAsked, packs);
        });
    OnStoreRefreshEvent.Add(this, &PanelMenuStore::OnStoreRefresh);
    UIRoot::OnResize.Add(this, [this] {
        if (IsShown()) LoadNav(), LoadGroups(true);
    });
    ScreenBackEvents::OnStoreBackEvent.Add(this, &PanelMenuStore::OnStoreBack);
}

void PanelMenuStore::PrepareEnablePanel(bool) {
    PanelMenuSubNavigationEvents::HideTabs();
    UIManager::OnMenuSubstateChangeEvent(1);
    labelPromise->SetActive(!QVBillingClient::Instance);
    if (OfferManager::Instance().BeginStarterPack()) StoreOffers::Suggest(eIngameOfferPlacement::FTUE_END);
    OfferManager::Instance().AttemptOffer(eIngameOfferPlacement::STORE);
    ChangeState(SectionFrom(_state, _display));
}

void PanelMenuStore::ShowWanted() {
    const Ptr<StoreDataItem> holder = FirstWithRobots();
    labelWanted->SetText(holder ? Localize("k_STORE_WANTED", StoreLook::GetTitle(*holder)) : "");
    wanted = holder ? holder->m_ItemID : "";
    if (!holder) return plate->ShowBest(eGameMode::NONE);
    const std::vector<ItemInfo> robots = StoreLook::RobotsIn(*holder);
    const auto lacking = std::ranges::find_if(robots, [](const ItemInfo& robot) {
        return !PlayerData::Instance->IsCharacterOwned(eCharacterNames(robot.Subtype1), eRarity(robot.Subtype2));
    });
    const ItemInfo& best = lacking == robots.end() ? robots.front() : *lacking;
    const auto robot =
        CharMasterCollection::Instance().GetCharacter(eCharacterNames(best.Subtype1), eRarity(best.Subtype2));
    plate->ShowBeside(robot.Get(), eGameMode::NONE);
}

Ptr<StoreDataItem> PanelMenuStore::FirstWithRobots() const {
    const StoreCustomer customer = StoreCustomer::Now();
    for (auto& items : shown)
        for (auto& item : items)
            if (!item->IsLevelLocked(customer) && !StoreLook::RobotsIn(*item).empty()) return item;
    return nullptr;
}

void PanelMenuStore::OnButton_Wanted() {
    if (!wanted.empty()) Seek(wanted, false, true);
}

void PanelMenuStore::PrepareDisablePanel(bool) {
    StopRoutine("UpdateStoreItems");
    _statePrev = -1, _displayPrev = eStoreDisplay::NONE;
    _display = eStoreDisplay::ALL;
}

int PanelMenuStore::GetNavBadge(eStoreDisplay display) {
    int gifts = 0, all = 0;
    for (int i = 0; Goods().GetStoreSectionData(i); ++i) {
        if (!Goods().GetStoreSectionValid(i, display)) continue;
        gifts += Goods().GetStoreSectionBadge(i, true);
        all += Goods().GetStoreSectionBadge(i);
    }
    return NewsBadge::Of(gifts, all);
}

void PanelMenuStore::InitNav() {
    for (int i = 0; Goods().GetStoreSectionData(i); ++i) {
        auto& tab = AddTile(navObjects, *gridNav);
        tab.Object().name = "Section_" + std::to_string(i);
        tab.InitializeNav(i);
    }
}

void PanelMenuStore::LoadNav() {
    for (int i = 0; i < int(navObjects.size()); ++i) {
        auto& tab = *navObjects[std::size_t(i)];
        if (!Goods().GetStoreSectionValid(i, _display)) {
            tab.DisableNav();
            continue;
        }
        tab.EnableNav(Localize(Goods().GetStoreSectionData(i)->m_StoreSectionID));
        tab.HighlightNav(i == _state);
    }
    ShowBadges();
    auto count = std::ranges::count_if(navObjects, [](auto& tab) { return tab->Object().IsActive(); });
    constexpr float Narrow = 0.89f;
    float part = std::min(1.0f, (UIRoot::Screen().x - 64) / (float(count) * gridNav->cellWidth * Narrow));
    gridNav->transform().SetLocalScale({Narrow * part, part, 1});
    gridNav->Reposition();
    scrollNav->UpdatePosition();
    bool hasBar = count > 1;
    scrollNav->Object().SetActive(hasBar);
    const bool isSeen = IsShown() && !InTransition();
    engine::TweenPosition::Begin(&widgetGoods->Object(), isSeen ? 0.35f : 0, {0, hasBar ? 0 : 96, 0})
        ->With(engine::Ease::Out);
}

void PanelMenuStore::ShowBadges() {
    for (int i = 0; i < int(navObjects.size()); ++i)
        navObjects[std::size_t(i)]->SetBadge(
            NewsBadge::Of(Goods().GetStoreSectionBadge(i, true), Goods().GetStoreSectionBadge(i)));
}

void PanelMenuStore::SeeSection() {
    Goods().SeeStoreSection(_state);
    PanelMenuPlayerEvents::OnStoreBadgeEvent();
}

void PanelMenuStore::ChangeState(int newState) {
    const StoreSection* section = Goods().GetStoreSectionData(newState);
    if (!section) return;
    _state = newState;
    MenuEvents::OnPageShown("STORE", section->m_StoreSectionID);
    LoadNav();
    float place = navObjects[std::size_t(newState)]->transform().LocalPosition().x;
    BringToMiddle(*scrollNav, place + scrollNav->Bounds().Width() / 2);
    LoadGroups(true);
}

PanelMenuStore::Shelf PanelMenuStore::ForSale(const std::vector<StoreSectionGroup>& groups) const {
    StoreCustomer customer = StoreCustomer::Now();
    Shelf shelf;
    // The products that are on the page already. AsOffered() may put a cheaper product in the place of another, and
    // that one must not be listed twice.
    std::set<std::string> known;
    for (const StoreSectionGroup& group : groups) {
        auto& items = shelf.emplace_back(group.m_StoreDataItemList);
        std::erase_if(items, [&](const auto& item) { return !item->GetItemValid(_state == 0, customer); });
        std::ranges::transform(items, items.begin(), AsOffered);
        std::erase_if(items, [&](const auto& item) { return !known.insert(item->m_ItemID).second; });
        std::ranges::stable_partition(items, [&](auto& item) { return !IsSoldOut(item, customer); });
    }
    return shelf;
}

float PanelMenuStore::PlaceGroups(const std::vector<StoreSectionGroup>& groups) {
    while (groupObjects.size() < groups.size())
        groupObjects.push_back(&Layout::Make<PanelMenuStoreGroupObject>(*objGroups));
    for (auto& group : groupObjects) group->DisableGroup();
    const StoreCustomer customer = StoreCustomer::Now();
    float x = 0;
    for (bool isSoldOut : {false, true})
        for (std::size_t i = 0; i < groups.size(); ++i) {
            if (shown[i].empty() || IsSoldOut(shown[i].front(), customer) != isSoldOut) continue;
            groupObjects[i]->EnableGroup(groups[i], shown[i], x);
            x += groupObjects[i]->Width();
        }
    return x;
}

void PanelMenuStore::LoadGroups(bool fromStart) {
    const StoreSection* section = Goods().GetStoreSectionData(_state);
    if (!section) return;
    auto groups = Goods().GetStoreSectionGroups(_state, _display);
    const Shelf before = std::exchange(shown, ForSale(groups));
    KeepChoices(before, shown);
    std::string goods;
    for (auto& items : shown)
        for (auto& item : items) goods += item->m_ItemID + " ";
    UISteady::Shows(*objGroups, goods);
    const float x = PlaceGroups(groups);
    ShowWanted();
    LoadRestricted(*section);
    bool fits = x < scrollGroups->Panel().ClipRect().Width();
    scrollGroups->contentPivot = fits ? Pivot::Center : Pivot::Left;
    if (fromStart) scrollGroups->ResetPosition(), ShowNeededParts();
    else scrollGroups->UpdatePosition();
    GoToTarget();
    RestartRoutine("UpdateStoreItems", UpdateStoreItems());
}

// Scrolls to the group with the parts for the next rank of the player's strongest robot. Other groups hold parts for
// other ranks.
void PanelMenuStore::ShowNeededParts() {
    float strongest = 0, left = 0;
    for (std::size_t i = 0; i < shown.size(); ++i)
        for (const Ptr<StoreDataItem>& item : shown[i]) {
            if (item->m_ItemCategory != eItemCategory::CHAR_RANKUP_MATERIAL) continue;
            const Ptr<CharacterDetails> robot = MaterialNeed::Of(ItemInfo(*item)).robot;
            if (!robot || robot->m_CharRating <= strongest) continue;
            strongest = robot->m_CharRating, left = groupObjects[i]->transform().LocalPosition().x;
        }
    if (left > 0) BringToMiddle(*scrollGroups, left + scrollGroups->Panel().ClipRect().Width() / 2);
}

void PanelMenuStore::LoadRestricted(const StoreSection& section) {
    eCharacterNames robot = section.m_StoreSectionCharacter;
    const bool isNamed = robot != eCharacterNames::None && robot != eCharacterNames::MAX;
    const bool lacks = isNamed && !PlayerData::Instance->DoesContainCharacterWithNames({robot});
    objRestricted->SetActive(lacks);
    if (!lacks) return;
    labelRestricted->SetText(Localize("k_STORE_REQUIRED_INFO", CharMasterCollection::Instance().GetNameDisplay(robot)));
    SetActive(spriteNPCRestricted, !section.m_StoreSectionNPC.empty());
    if (!section.m_StoreSectionNPC.empty()) spriteNPCRestricted->SetSprite(section.m_StoreSectionNPC);
}

// False if a section has got its first product or lost its last one since the tabs were shown.
bool PanelMenuStore::HasTabsOfNow() const {
    for (int i = 0; i < int(navObjects.size()); ++i)
        if (navObjects[std::size_t(i)]->Object().IsActive() != Goods().GetStoreSectionValid(i, _display)) return false;
    return true;
}

// Updates countdowns, and loads the section again when its products change.
Routine PanelMenuStore::UpdateStoreItems() {
    constexpr float Pause = 0.25f;
    co_await RealSeconds(Pause);
    SeeSection();
    for (;; co_await RealSeconds(Pause)) {
        if (!HasTabsOfNow() || !SameGoods(ForSale(Goods().GetStoreSectionGroups(_state, _display)), shown)) {
            OnStoreRefresh();
            co_return;
        }
        ShowBadges();
        StoreCustomer customer = StoreCustomer::Now();
        for (auto& group : groupObjects)
            if (group->Object().IsActive())
                for (auto& tile : group->Tiles()) tile->UpdateItem(customer);
    }
}

void PanelMenuStore::OnStoreRefresh() {
    if (!IsShown()) return;
    const int before = std::exchange(_state, SectionFrom(_state, _display));
    LoadNav();
    LoadGroups(_state != before);
    // Another section is shown if the current one has disappeared.
    const StoreSection* section = _state != before ? Goods().GetStoreSectionData(_state) : nullptr;
    if (section) MenuEvents::OnPageShown("STORE", section->m_StoreSectionID);
}

void PanelMenuStore::Seek(const std::string& productId, bool popup, bool isAsked, int packs) {
    eStoreDisplay display;
    int section = Goods().GetStoreSection(productId, &display);
    if (section < 0) return;
    target = productId, targetPopup = popup, isTargetAsked = isAsked, targetPacks = packs;
    if (section != _state) OnStoreSubNavigation(section, display);
    else if (IsShown()) GoToTarget();
}

void PanelMenuStore::GoToTarget() {
    const std::string sought = std::exchange(target, {});
    if (sought.empty() || ShowProduct(sought)) return;
    const Ptr<StoreDataItem> product = Goods().GetStoreDataItem(sought);
    if (product) ShowProduct(AsOffered(product)->m_ItemID);
}

bool PanelMenuStore::ShowProduct(const std::string& productId) {
    for (auto& group : groupObjects)
        for (auto& tile : group->Tiles()) {
            Ptr<StoreDataItem> found = group->Object().IsActive() ? tile->Sold(productId) : nullptr;
            if (!found) continue;
            BringIntoView(*scrollGroups, group->CenterOf(*tile), tile->Get<UIWidget>()->Width());
            if (targetPopup) OnStoreAttemptInfoEvent(found, !isTargetAsked, "");
            if (targetPopup) PanelPopupStoreItemInfo::Suggest(*found, targetPacks);
            return true;
        }
    return false;
}

void PanelMenuStore::OnStoreSubNavigation(int newState, eStoreDisplay newDisplay) {
    bool changesDisplay = newDisplay != eStoreDisplay::NONE && newDisplay != _display;
    if (!Goods().GetStoreSectionData(newState) || (newState == _state && !changesDisplay)) return;
    if (changesDisplay) {
        // If the player comes from another screen, the back key leads there, and not to the store's previous section.
        const bool isThere = IsShown() && !InTransition();
        if (isThere) _displayPrev = _display, _statePrev = _state;
        _display = newDisplay;
    }
    if (!IsShown()) {
        _state = newState;
        return;
    }
    UISounds::Play("Toggle");
    ChangeState(newState);
}

void PanelMenuStore::OnStoreBack() {
    if (_statePrev >= 0) {
        OnStoreSubNavigation(std::exchange(_statePrev, -1), std::exchange(_displayPrev, eStoreDisplay::NONE));
        _statePrev = -1, _displayPrev = eStoreDisplay::NONE;
        return;
    }
    using enum UIManager::MenuState;
    UIManager::MenuState back = UIManager::StateMenuBack();
    UIManager::OnMenuUITransitionEvent(back == NULL_ ? HOME : back);
}
