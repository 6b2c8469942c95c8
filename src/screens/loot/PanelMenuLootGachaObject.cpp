#include "screens/loot/PanelMenuLootGachaObject.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/ItemCategory.h"
#include "core/NextSecond.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/ItemLists.h"
#include "player/items/OwnedGacha.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/Warehouse.h"
#include "player/store/StoreDataManager.h"
#include "screens/films/FilmReward.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/loot/Shelf.h"
#include "screens/store/StoreLook.h"
#include "shop/StorePurchase.h"
#include "shop/adverts/Adverts.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuLootGachaObject);

using Events = PanelMenuLootEvents;

namespace {

bool IsTimed(const Gacha& gacha) { return gacha.m_eGachaCategory == eGachaCategory::TIME_BASED; }

std::string Marked(const Color& color, int number) { return "[" + color.Hex() + "]" + FormatText("{0}", number); }

}  // namespace

void PanelMenuLootGachaObject::InitGacha() {
    for (std::size_t i = 0; i < MAX_CONTENTS; ++i) {
        auto* tile = AddTile(itemObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuStoreItemChoiceObject", *gridContents);
        if (tile) tile->InitItem(true);
    }
    DisableGacha();
}

void PanelMenuLootGachaObject::EnableGacha(const Ptr<Gacha>& gacha) {
    bool same = _gacha == gacha && Object().IsActive();
    _gacha = gacha;
    _type = gacha->m_eGachaCollectionType;
    CountHeld();
    labelName->SetText(Localize("k_LOOT_" + std::string(NameOf(_type))));
    ItemLook::ShowLoot(*spriteCase, spriteCaseMark.Get(), gacha->Picture());
    spriteLight->SetColor(gacha->m_Color3D);
    ShowShards();
    objBadgeKey->SetActive(gacha->m_UsesOnlySharedKeys);
    objBadgeReroll->SetActive(gacha->AvailableForReRoll);
    glm::vec3 corner = objBadgeKey->transform.LocalPosition();
    if (gacha->m_UsesOnlySharedKeys) corner.y -= 66;
    objBadgeReroll->transform.SetLocalPosition(corner);
    StopAllRoutines();
    Object().SetActive(true);
    if (same) ShowPage(false);
    else LoadContents();
    std::int64_t left = SecondsLeft();
    ShowClaim(left <= 0);
    objTimer->SetActive(left > 0);
    RefreshButton();
    if (left > 0) StartRoutine("DelayedUpdateTime", DelayedUpdateTime());
}

void PanelMenuLootGachaObject::CountHeld() {
    auto held = Items().GetGacha(_type);
    _quantity = held ? held->Quantity() : 0;
    shards = held ? held->Shards() : 0;
    if (_gacha->m_UsesOnlySharedKeys) {
        shards = Items().GetGachaSharedKeysCount(_gacha->m_UsesSharedKeyType);
        _quantity = Items().CalculateQtySharedKeysTypeGacha(*_gacha);
    }
    if (IsTimed(*_gacha)) _quantity += Items().GetTimedGachaQuantity(_type);
}

void PanelMenuLootGachaObject::ShowShards() {
    bool shown = (_gacha->m_IsShardGacha || _gacha->m_UsesOnlySharedKeys) && _quantity < 1;
    objShards->SetActive(shown);
    objQuantity->SetActive(!shown && _quantity > 0);
    labelQuantity->SetText(FormatText("x{0}", _quantity));
    if (!shown) return;
    auto* keys = _gacha->m_UsesOnlySharedKeys
                     ? Warehouse::Instance().MyGachaWarehouse->GetGachaSharedKeysReference(_gacha->m_UsesSharedKeyType)
                     : nullptr;
    ItemLook::ShowLoot(*spriteShard, nullptr, keys ? keys->Picture() : _gacha->ShardPicture());
    labelShards->SetText(Marked(ColorBelowValue, shards) + " / " + Marked(ColorNormalValue, _gacha->ShardLimit()) +
                         "[-]");
    barShards->SetValue(float(shards) / float(_gacha->ShardLimit()));
}

// If no case can be opened, the tile doesn't show a greyed-out button, but what the player can do instead: buy a case,
// or wait.
void PanelMenuLootGachaObject::ShowClaim(bool ready) {
    bool never = _gacha->m_OpenEpocTime < 0, open = ready && !never && _quantity > 0;
    objUnavailable->SetActive(never || GameClock::Seconds() < _gacha->m_OpenEpocTime);
    SetActive(buttonClaim, open);
    bool none = ready && _quantity < 1 && !objShards->IsActive();
    ItemInfo info(eItemCategory::GACHA, Number(_type));
    Ptr<StoreDataItem> product = none ? StoreDataManager::Instance->GetStoreDataItem(info) : Ptr<StoreDataItem>();
    bool isSold = product && StorePurchase::Check({product}) == StorePurchase::Result::BOUGHT;
    if (isSold) price->Show(StoreLook::Of(*product));
    buttonStore->SetActive(isSold);
    objNone->SetActive(none && !isSold);
    buttonClaim->Get<UIButton>()->SetEnabled(open);
}

void PanelMenuLootGachaObject::OnButton_GachaStore() {
    UIManager::Instance->ShowStoreCategory(eItemCategory::GACHA, Number(_type), true);
}

Ptr<TimedGacha> PanelMenuLootGachaObject::Timed() const {
    return IsTimed(*_gacha) ? Items().GetTimedGacha(_type) : Ptr<TimedGacha>();
}

// Seconds until the next free case comes, or until the player's cases may be opened. 0 if there is nothing to wait for.
std::int64_t PanelMenuLootGachaObject::SecondsLeft() const {
    std::int64_t now = GameClock::Seconds();
    if (_gacha->m_OpenEpocTime > now) return _gacha->m_OpenEpocTime - now;
    auto timed = Timed();
    bool waits = timed && timed->Quantity() < 1 && _quantity < 1;
    return waits ? std::max<std::int64_t>(timed->m_Timer.TimeInSeconds() - now, 1) : 0;
}

Routine PanelMenuLootGachaObject::DelayedUpdateTime() {
    while (true) {
        TimedGachaManager::UpdateTimeGacha();
        std::int64_t left = SecondsLeft();
        auto timed = Timed();
        bool isHeld = timed && TimedGachaManager::WaitsForLesson(*timed);
        labelTimer->SetText(isHeld ? Localize("k_LOOT_STORY_FIRST") : ItemLook::GetTimer(left));
        if (left <= 0) break;
        RefreshButton();  // the button shows how much waiting time a sponsor's film would save now
        co_await NextSecond();
    }
    CountHeld();
    ShowShards();
    ShowClaim(true);
    objTimer->SetActive(false);
    RefreshButton();
    if (_quantity < 1) co_return;
    if (_gacha->ValidTab(eGachaTabType::MAIN)) Events::OnLootBadgeUpdateEvent(eLootState::GACHA);
    if (_gacha->ValidTab(eGachaTabType::SHARDS)) Events::OnLootBadgeUpdateEvent(eLootState::GACHA_SHARDS);
    PanelMenuNavigationEvents::OnRefreshNavigationEvent(PanelMenuNavigationEvents::NavigationState::LOOT);
}

static std::string PlacementOf(GachaType type) { return Adverts::PLACEMENT_SPEEDUP + std::string(NameOf(type)); }

// By how many seconds a sponsor's film would shorten the wait for a free case now. 0 if there is no such film.
std::int64_t PanelMenuLootGachaObject::SecondsOfFilm() const {
    if (!IsTimed(*_gacha) || _gacha->m_OpenEpocTime > GameClock::Seconds()) return 0;
    std::int64_t left = SecondsLeft();
    return left > 0 ? std::min<std::int64_t>(Adverts::OfferTime(PlacementOf(_type)), left) : 0;
}

void PanelMenuLootGachaObject::RefreshButton() {
    std::int64_t seconds = SecondsOfFilm();
    buttonSpeedUp->SetActive(seconds > 0);
    const std::int64_t minutes = (seconds + 59) / 60;
    labelSpeedUpTime->SetText(FormatText(minutes < 60 ? "-{1}m" : "-{0}h {1}m", minutes / 60, minutes % 60));
    const bool isAbove = objShards->IsActive();  // whether the countdown stands above the shards
    objTimer->transform.SetLocalScale(glm::vec3(isAbove || seconds > 0 ? 0.62f : 1.0f));
    const float row = objShards->transform.LocalPosition().y;
    objTimer->transform.SetLocalPosition(isAbove ? glm::vec3(-20, 92, 0) : glm::vec3(seconds > 0 ? -85 : 0, row, 0));
}

void PanelMenuLootGachaObject::OnButton_SpeedUp() {
    int seconds = Adverts::OfferTime(PlacementOf(_type));
    Adverts::ShowVideoRewardAd(PlacementOf(_type), {this, [this, seconds](bool seen) {
                                                        auto timed = Items().GetTimedGacha(_type);
                                                        if (seen && timed) Shorten(*timed, seconds);
                                                        RefreshButton();
                                                    }});
}

void PanelMenuLootGachaObject::Shorten(TimedGacha& timed, int seconds) {
    const std::int64_t saved = timed.m_Timer.Shorten(seconds);
    TimedGachaManager::Announce();
    FilmReward::GivenTime({eItemCategory::GACHA, Number(_type), -1, seconds}, saved);
    UISounds::Play("Upgrade_Level");
}

void PanelMenuLootGachaObject::LoadContents() {
    contents = _gacha->GetGachaInfo();
    ItemLists::Sort(contents);
    contentIndexMax = int((contents.size() + MAX_CONTENTS - 1) / MAX_CONTENTS);
    contentIndex = contentIndexMax > 1 ? 0 : -1;
    labelContents->SetText(ItemLook::GetContents(*_gacha, contents));
    ShowPage(false);
}

void PanelMenuLootGachaObject::ShowPage(bool popIn) {
    for (std::size_t i = 0; i < itemObjects.size(); ++i) {
        std::size_t item = i + MAX_CONTENTS * std::size_t(std::max(contentIndex, 0));
        PanelMenuItemObject& tile = *itemObjects[i];
        if (item >= contents.size()) {
            tile.DisableItem();
            continue;
        }
        tile.EnableItem(contents[item]);
        TweenScale::Begin(&tile.Object(), 0, 1);
        if (popIn) tile.PopIn(int(i));
    }
    labelPage->SetText(ItemLook::GetPage(contentIndex, contentIndexMax));
    gridContents->Reposition();
}

void PanelMenuLootGachaObject::UpdateContents() {
    if (!Object().IsActive()) return;
    ShowClaim(!objTimer->IsActive());
    if (contentIndexMax < 2) return;
    contentIndex = (contentIndex + 1) % contentIndexMax;
    ShowPage(true);
}

void PanelMenuLootGachaObject::OnButton_Timer() {
    if (auto timed = Timed(); timed && TimedGachaManager::WaitsForLesson(*timed))
        PanelTooltipEvents::ShowHint(*objTimer, Localize("k_LOOT_STORY_FIRST_INFO"));
}
void PanelMenuLootGachaObject::OnButton_Info() { Events::OnAttemptLootInfoEvent(_type); }
void PanelMenuLootGachaObject::OnButton_Claim() { Events::OnAttemptLootClaimEvent(_type, false); }
void PanelMenuLootGachaObject::OnButton_Badge() {
    std::string keys = Localize("k_SHARED_KEYS_" + std::string(NameOf(_gacha->m_UsesSharedKeyType)));
    PanelTooltipEvents::AttemptShowTooltip(objBadgeKey.Get(), 1, Localize("k_SHARED_GACHA_desc") + " " + keys, 32, 512,
                                           0.6f, 1.5f);
}
void PanelMenuLootGachaObject::OnButton_RerollBadge() {
    PanelTooltipEvents::AttemptShowTooltip(objBadgeReroll.Get(), 1, Localize("k_POP_REROLL_TOOLTIP"), 32, 300, 0.6f,
                                           1.5f);
}
