#pragma once
#include "engine/base/Event.h"
#include "player/items/ItemInfo.h"
#include "player/store/StoreDataItem.h"

// One purchase in the store: it is checked, paid, delivered, counted and saved, or nothing happens at all.
class StorePurchase {
public:
    MEMBER_ENUM(Result, BOUGHT, NOT_FOR_SALE, TOO_EARLY, LEVEL_TOO_LOW, SOLD_OUT, NO_ROOM, BUSY, NOT_PAID)
    struct Order {
        Ptr<StoreDataItem> item;
        int count = 1;   // number of packs
        int choice = 0;  // index of the chosen bundle or product in a container
    };
    using Answer = Callback<const StorePurchase&>;

    // `answer` may be called at once or later, after the player or the platform's store has answered. Only one purchase
    // can wait for the player to exchange gold. Others fail with BUSY meanwhile.
    static void Attempt(const Order& order, const Answer& answer);
    // What prevents the purchase, apart from missing money. BOUGHT if nothing does.
    static Result Check(const Order& order, const StoreCustomer& customer = StoreCustomer::Now());

    Order order;  // `item` is the chosen product if the player has chosen from a container
    Result result = Result::NOT_PAID;
    Currency price;                 // for all packs, at the time of the order
    ItemInfo info;                  // the content of one pack
    std::vector<RewardItem> goods;  // everything that was delivered; empty if one subscription replaces another
    bool Bought() const { return result == Result::BOUGHT; }

private:
    void Settle(bool paid, const Answer& answer);
    void CountContainer() const;
    Ptr<StoreDataItem> container_;  // the container from which the player has chosen this product, or null
    bool settled_ = false;
};
