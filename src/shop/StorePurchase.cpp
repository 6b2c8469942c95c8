/*
 * Checks an order, takes the payment and reports the result. Attempt sends purchases with real
 * money to IAPManager, which also delivers them, and the others to the wallet, whose answer goes
 * to Settle for delivery. Both ways end in Tell. While the wallet's question is open, `undecided`
 * makes every other attempt fail as BUSY.
 */
#include "shop/StorePurchase.h"

#include <memory>

#include "core/ItemCategory.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/PlayerWallet.h"
#include "player/offers/OfferManager.h"
#include "player/store/StoreDataProgression.h"
#include "player/store/StoreDelivery.h"
#include "player/store/StoreRecords.h"
#include "save/PlayerSaveData.h"
#include "shop/IAPManager.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuStoreEvents.h"

namespace {

// The purchase that waits for the player to exchange money. Expires when nobody can answer any more.
std::weak_ptr<StorePurchase> undecided;

// Only products that are money themselves can lack room. The whole order must fit: 3 packs of 100
// need room for 300.
bool HasRoomFor(const StorePurchase::Order& order, const StoreCustomer& customer) {
    const StoreDataItem& item = *order.item;
    if (!item.IsMoney() || !customer.player) return true;
    return customer.player->m_wallet->GetCanCredit(eCurrency(item.m_subType1),
                                                   item.GetQuantity(customer) * order.count);
}

// Reports the purchase. Also updates the money bar, unless a popup that shows the items does so itself.
void Tell(const StorePurchase& purchase, const StorePurchase::Answer& answer) {
    EconomyEvents::OnPurchase(purchase);
    answer(purchase);
    // Asked after `answer`, which may itself have opened such a popup.
    const bool isShown = PopupManager::Instance && PopupManager::Instance->TellsOfGains();
    if (purchase.Bought() && !isShown) PanelMenuPlayerEvents::OnToggleTallyEvent(true);
}

}  // namespace

// Changes nothing, so it also serves to ask whether something could be bought. The order of the
// tests decides which reason is given if several apply.
StorePurchase::Result StorePurchase::Check(const Order& order, const StoreCustomer& customer) {
    using enum Result;
    if (!order.item || order.count < 1) return NOT_FOR_SALE;
    const StoreDataItem& item = *order.item;
    const StoreItemState state = item.GetState(customer);
    // A negative number of units means no limit. With 2 left, an order for 3 is refused as a
    // whole.
    if (state.unitsLeft >= 0 && state.unitsLeft < order.count) return SOLD_OUT;
    if (item.m_ItemCategory == eItemCategory::CONTAINER_OFFER) {
        Ptr<StoreDataItem> chosen = StoreDataItem::Chosen(order.item, order.choice);
        if (!chosen || !item.GetItemValid(false, customer)) return NOT_FOR_SALE;
        if (item.IsLevelLocked(customer)) return LEVEL_TOO_LOW;
        // After the offer's own conditions, the chosen product must pass as an order of its own,
        // with the same count.
        return state.m_bIsPurschaseEnabled ? Check({chosen, order.count}, customer) : TOO_EARLY;
    }
    // The choice is used as an index into the bundles, so it must lie within the list.
    if (item.m_ItemCategory == eItemCategory::CONTAINER &&
        (order.choice < 0 || order.choice >= int(item.containerBundleList.size())))
        return NOT_FOR_SALE;
    if (state.m_subscriptionState != eSubscriptionState::INACTIVE) return SOLD_OUT;
    if (!item.GetItemValid(false, customer) || order.count > item.GetMostAtOnce(customer)) return NOT_FOR_SALE;
    if (item.IsLevelLocked(customer)) return LEVEL_TOO_LOW;
    if (!state.m_bIsPurschaseEnabled) return TOO_EARLY;
    return HasRoomFor(order, customer) ? BOUGHT : NO_ROOM;
}

void StorePurchase::Attempt(const Order& order, const Answer& answer) {
    // Shared, because the payment may be answered long after this method has returned. The
    // callbacks keep the purchase alive.
    auto purchase = std::make_shared<StorePurchase>();
    purchase->order = order;
    StoreCustomer customer = StoreCustomer::Now();
    purchase->result = undecided.expired() ? Check(order, customer) : Result::BUSY;
    if (!purchase->Bought()) return Tell(*purchase, answer);
    // Stands until a payment is confirmed, so a purchase that ends without one is reported as not
    // paid.
    purchase->result = Result::NOT_PAID;
    const StoreDataItem& item = *(purchase->order.item = StoreDataItem::Chosen(order.item, order.choice));
    // From here on, the order names the chosen product. The container is remembered apart, for its
    // own purchase limit.
    if (order.item != purchase->order.item) purchase->container_ = order.item;
    purchase->price = item.GetTotalCost(order.count, customer);
    purchase->info = item.Info(order.choice);
    if (purchase->price.Type == eCurrency::InApp) {
        return IAPManager::Instance().PurchaseIAPItem(item, order.choice, [purchase, answer](const auto* given) {
            // IAPManager has already delivered the goods. Here they are only noted for the report,
            // and the container is counted.
            if (given) purchase->result = Result::BOUGHT, purchase->goods = *given, purchase->CountContainer();
            Tell(*purchase, answer);
        });
    }
    // Set before the debit, because the wallet may answer at once. It is a weak pointer, so if the
    // wallet drops the callback, the player can buy again.
    undecided = purchase;
    PlayerData::Instance->m_wallet->AttemptDebit(purchase->price.Type, int(purchase->price.Amount), item.m_ItemID,
                                                 [purchase, answer](bool paid) { purchase->Settle(paid, answer); });
}

void StorePurchase::CountContainer() const {
    // A negative limit means that the container may be bought without end, so nothing needs
    // counting.
    if (!container_ || container_->m_PurchaseLimitCount < 0 || !StoreRecords::Instance) return;
    const std::int64_t period = container_->GetPurchaseLimitId(StoreCustomer::Now().now);
    StoreRecords::Instance->m_StoreData->SetPurchaseCount(container_->m_ItemID, order.count, period);
    PlayerSaveData::Changed(PlayerSaveData::PROGRESSION);
}

// Handles the wallet's answer. It may come late or twice. Money that was paid for nothing is returned.
void StorePurchase::Settle(bool paid, const Answer& answer) {
    PlayerWallet& wallet = *PlayerData::Instance->m_wallet;
    StoreCustomer customer = StoreCustomer::Now();
    bool first = !std::exchange(settled_, true);
    // Released before `answer` runs, so that the answer can start another purchase.
    if (first && undecided.lock().get() == this) undecided.reset();
    // Checks again, because the offer may have ended or sold out while the player was deciding.
    if (first && paid) result = Check(order, customer);
    // Returns the money in two cases: the first answer was paid but the product can't be bought
    // any more, or a later answer was paid once more.
    if (paid && !(first && Bought())) wallet.AttemptCredit(price.Type, int(price.Amount));
    if (!first) return;
    if (Bought()) {
        PanelMenuPlayerEvents::OnToggleTallyEvent(false);
        // Goods and purchase count are both changed before the save below, so that one save holds
        // them together.
        goods = ProcessStoreItem(*order.item, order.count, order.choice, customer);
        CountContainer();
        OfferManager::Instance().OnStoreItemPurchaseSuccess(*order.item, order.count);
        PanelMenuStoreEvents::OnStoreItemPurchaseSuccessEvent(order.item, order.count, order.choice);
        if (PlayerSaveData* save = PlayerSaveData::Instance) save->Save();
        PanelMenuStoreEvents::OnStoreRefreshEvent();
    }
    // Failures are told as well: NOT_PAID if the player didn't pay, otherwise the reason that the
    // second check found.
    Tell(*this, answer);
}
