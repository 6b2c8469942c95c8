#pragma once
#include "engine/base/Event.h"
#include "player/items/ItemInfo.h"
#include "player/store/StoreDataItem.h"

// One purchase, from the player's wish to the goods on his shelf. It owns its facts, so that it does not matter which
// screens are open, what they show meanwhile, or how late the money comes: it is checked, paid, given, counted and
// saved in one go, or nothing happens.
class StorePurchase {
public:
    MEMBER_ENUM(Result, BOUGHT, NOT_FOR_SALE, TOO_EARLY, LEVEL_TOO_LOW, SOLD_OUT, NO_ROOM, BUSY, NOT_PAID)
    struct Order {
        Ptr<StoreDataItem> item;
        int count = 1;   // packs
        int choice = 0;  // of a container: which of its bundles or products
    };
    using Answer = Callback<const StorePurchase&>;

    // The answer comes once: at once, or when the player has said whether he exchanges gold for what he lacks. One
    // purchase waits at a time; others are told BUSY meanwhile.
    static void Attempt(const Order& order, const Answer& answer);
    // What would stand in its way, were the money there. BOUGHT: nothing.
    static Result Check(const Order& order, const StoreCustomer& customer = StoreCustomer::Now());

    Order order;  // of a container of products: the product that was chosen
    Result result = Result::NOT_PAID;
    Currency price;                 // of all packs, when it was asked for
    ItemInfo info;                  // what one pack brings, as it is shown
    std::vector<RewardItem> goods;  // what has come of it, one by one; none when a subscription gives way to another
    bool Bought() const { return result == Result::BOUGHT; }

private:
    void Settle(bool paid, const Answer& answer);
    void CountContainer() const;
    Ptr<StoreDataItem> container_;  // of products, from which he has chosen this one
    bool settled_ = false;
};
