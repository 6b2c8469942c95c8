#include "screens/store/StoreCounter.h"

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "hub/GameManager.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/TutorialProgressionData.h"
#include "player/items/Gacha.h"
#include "player/items/RewardAnalyser.h"
#include "player/items/Warehouse.h"
#include "player/offers/OfferManager.h"
#include "player/store/BundleCollection.h"
#include "player/store/StoreDataManager.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/loot/PanelMenuLootEvents.h"
#include "screens/store/PanelMenuStoreItem.h"
#include "screens/store/PanelPopupStoreItemInfo.h"
#include "screens/store/StoreLook.h"
#include "screens/store/StoreOffers.h"
#include "shop/Subscriptions.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"
#include "ui/events/TutorialEvents.h"

// Two products side by side, of which the player may buy one.
class PanelPopupStoreBundleChoice : public PopUpBase {
public:
    using Item = PanelMenuStoreEvents::Item;
    static void Open(const Item& item1, const Item& item2, const std::string& title);
    void ShowPopup(const Item& item1, const Item& item2, const std::string& title);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGETS(PanelMenuStoreItem, items);

    Routine DelayedUpdateItems(Item offered);
};

LAYOUT_CLASS(PanelPopupStoreBundleChoice);

void PanelPopupStoreBundleChoice::Open(const Item& item1, const Item& item2, const std::string& title) {
    if (!item1 || !item2 || !PopupManager::Instance) return;
    PopupManager::Open<PanelPopupStoreBundleChoice>().ShowPopup(item1, item2, title);
}

void PanelPopupStoreBundleChoice::ShowPopup(const Item& item1, const Item& item2, const std::string& title) {
    labelTitle->SetText(title.empty() ? Localize("k_OFFER_1_OF_2") : title);
    const Item* offered[] = {&item1, &item2};
    for (std::size_t i = 0; i < items.size() && i < 2; ++i) {
        items[i]->onPurchase = [this, item = *offered[i]] {
            ClosePopup(true);
            StoreCounter::Buy({item, 1});
        };
        items[i]->EnableItem(*offered[i], int(i));
    }
    RestartRoutine("DelayedUpdateItems", DelayedUpdateItems(item1));
}

Routine PanelPopupStoreBundleChoice::DelayedUpdateItems(Item offered) {
    for (; offered->GetItemValid(); co_await RealSeconds(0.25f))
        for (auto& item : items) item->UpdateItem(StoreCustomer::Now());
    co_await EndOfFrame();
    PanelPopupStoreItemInfo::TellEnded(*offered);
    ClosePopup(true);
}

using StoreEvents = PanelMenuStoreEvents;

Ref<StoreCounter> StoreCounter::open;

[[maybe_unused]] static const bool opens =
    (UIManagerEvents::OnMenuLoadedEvent.Add([](SceneObject& menu) { menu.GetOrAdd<StoreCounter>(); }), true);

void StoreCounter::Created() {
    open = this;
    StoreEvents::OnStoreAttemptInfoEvent.Add(this,
                                             [](const StoreEvents::Item& item, bool instant, const std::string& title) {
                                                 PanelPopupStoreItemInfo::Open(item, title, !instant);
                                             });
    StoreEvents::OnStoreBundleChoiceEvent.Add(this, &PanelPopupStoreBundleChoice::Open);
    StoreEvents::OnStoreAttemptPurchaseEvent.Add(this, [](const StoreEvents::Item& item, int packs) {
        Buy({item, packs, item ? item->selectedContainerBundle : 0});
    });
}

void StoreCounter::Buy(const StorePurchase::Order& order) {
    if (!open || !order.item) return;
    if (order.item->GetState().m_subscriptionState == eSubscriptionState::COLLECT)
        return void(open->Collect(order.item->m_ItemID));
    StorePurchase::Attempt(order, {open.Get(), &StoreCounter::Tell});
}

static PanelPopupItemReward& OpenReward(PopupCallback answer) {
    auto& popup = PopupManager::Open<PanelPopupItemReward>(std::move(answer));
    PopupManager::Instance->BringForward(popup);
    return popup;
}

static std::string NextShare(std::int64_t seconds) {
    return seconds > 0 ? Localize("k_COLLECT_IN") + " " + QVAsyncTimer::ToldTime(seconds) : "";
}

void StoreCounter::Tell(const StorePurchase& purchase) {
    if (!purchase.Bought()) return Refuse(purchase);
    const bool isForMoney = purchase.price.Type == eCurrency::InApp;
    CallLater("Purchased", isForMoney ? 0.5f : 0.1f, [] { UISounds::Play("Purchased"); });
    PanelMenuSquadInfoEvents::OnRankUpItemRefreshEvent();
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    PanelMenuPlayerEvents::OnStoreBadgeEvent();
    const std::int64_t next = purchase.order.item->GetState(StoreCustomer::Now()).nextCollection;
    if (purchase.goods.empty())  // a subscription that replaces another one has no goods of its own to show
        return PopupManager::TellNow(Localize("k_PURCHASE_SUCCESS_LABEL"),
                                     StoreLook::GetTitle(*purchase.order.item) + "\n" + NextShare(next));
    ItemInfo info = purchase.info;
    auto& popup = OpenReward({this, [this, info](const std::string&, PopupButtonClick, PopUpBase*) { Follow(info); }});
    bool isGift = purchase.price.Type == eCurrency::Reward;
    const bool isToWear = std::ranges::any_of(
        purchase.goods, [](auto& item) { return item.m_ItemCategory == eItemCategory::CHAR_OUTFIT; });
    popup.ShowPopup(Localize(isGift ? "k_ITEM_COLLECTED" : "k_PURCHASE_SUCCESS_LABEL"),
                    isToWear ? Localize("k_STORE_TO_WEAR") : "", purchase.goods);
    popup.SetTimeInfo(NextShare(next));
}

void StoreCounter::Refuse(const StorePurchase& purchase) const {
    using enum StorePurchase::Result;
    // Says nothing if money is missing, because the currency bar has said so, or while the player still decides about
    // another purchase.
    if (purchase.result == BUSY || purchase.result == NOT_PAID) return;
    std::string title = Localize("k_PURCHASE_FAILURE_LABEL"), body = Localize("k_PURCHASE_FAILURE_DESC");
    if (purchase.result == LEVEL_TOO_LOW) {
        title = Localize("k_LOCKED");
        body = Localize("k_XP_UNLOCK_MSG", purchase.order.item->m_PurchaseEligibleMinXpLevel);
    }
    if (purchase.result == SOLD_OUT) body = Localize("k_PURCHASE_LIMIT_DISC");
    if (purchase.result == NO_ROOM)
        title = Localize("k_INVENTORY_FULL_LABEL"), body = Localize("k_INVENTORY_FULL_DESC");
    PopupManager::TellNow(title, body);
}

bool StoreCounter::CollectShares() { return open && open->Collect({}); }

void StoreCounter::Greet(bool first) {
    if (!open || !TutorialProgressionData::HasLearnt(eTutorial::STORY_3)) return;
    open->Collect({});
    if (OfferManager::Instance().BeginStarterPack()) StoreOffers::Suggest(eIngameOfferPlacement::FTUE_END);
    if (first)
        for (auto moment : {eIngameOfferPlacement::LAYERED_HOME_SCREEN, eIngameOfferPlacement::HOME_SCREEN})
            StoreOffers::Suggest(moment);
    GameManager::Instance->AttemptSetStarterPackPushNotification();
    open->RestartRoutine("Advertise", open->Advertise());
}

Routine StoreCounter::Advertise() {
    for (; UIManager::StateMenu() == UIManager::MenuState::HOME; co_await Seconds(1))
        PanelMenuPlayerEvents::OnStoreOfferEvent(StoreDataManager::Instance->GetStoreDataItemVARDOValid());
    PanelMenuPlayerEvents::OnStoreOfferEvent(false);
}

bool StoreCounter::Collect(const std::string& subscription) const {
    // Keeps the currency bar from counting up before the rewards reach it.
    PanelMenuPlayerEvents::OnToggleTallyEvent(false);
    auto share = SubscriptionShare::Collect(*StoreDataManager::Instance, subscription);
    if (share.items.empty()) {
        if (!PopupManager::Instance->TellsOfGains()) PanelMenuPlayerEvents::OnToggleTallyEvent(true);
        return false;
    }
    StoreEvents::OnStoreRefreshEvent();
    PanelMenuPlayerEvents::OnStoreBadgeEvent();
    auto& popup = OpenReward({});
    popup.ShowPopup(Localize("k_SUBSCRIPTION_REWARD_POPUP_HEADER"), "", share.items);
    popup.SetTimeInfo(NextShare(share.secondsToNext));
    return true;
}

// Leads to the vault if the player has bought a loot case that can be opened. Otherwise shows further rewards.
void StoreCounter::Follow(const ItemInfo& bought) {
    if (bought.Item == eItemCategory::GACHA) {
        auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(GachaType(bought.Subtype1));
        if (loot && loot->IsOpenable()) return UIManager::Instance->ShowLootClaim(GachaType(bought.Subtype1));
    }
    StartRoutine("ShowFurtherRewards", ShowFurtherRewards());
}

Routine StoreCounter::ShowFurtherRewards() {
    do {
        while (PopupManager::Instance && PopupManager::Instance->PopupActive()) co_await NextFrame();
    } while (RewardAnalyser::DisplayOverdriveRewards({}) || RewardAnalyser::DisplayCachedRewards(eGameMode::MAX, {}));
}
