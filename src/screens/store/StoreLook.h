#pragma once
#include <string>
#include <vector>

#include "player/store/StoreDataItem.h"

class Gacha;

// The texts about a product, for its tile, its popup and offers.
struct StoreLook {
    static StoreLook Of(const StoreDataItem& item, int count = 1, const StoreCustomer& customer = StoreCustomer::Now());
    // `choice` -1: the title for all choices together.
    static std::string GetTitle(const StoreDataItem& item, int choice = -1);
    static std::vector<ItemInfo> RobotsIn(const Gacha& loot);  // the rarest first
    static std::vector<ItemInfo> RobotsIn(const StoreDataItem& item);

    std::string title;
    std::string price, priceBefore;  // price of `count` packs, with and without the discount
    std::string countBefore;         // quantity of a pack without the bonus
    std::string priceIcon;           // empty for real money, and for words such as "Free"
    std::string risen;               // why the product costs more than usual and until when, or when the limit is reset
    std::string tag, tagAlt;         // texts of the product's tag, such as "HOT" or "40% OFF"
    std::string left;                // "3/5 left", or the days of a subscription
    std::string ends, again;         // time until the offer ends, and until the product is available again
    std::string terms;               // says in a sentence when the offer ends
    std::string lock;                // the level that the product needs
    bool canBuy = false;             // the player can buy the product now, or collect it
    bool isFree = false;             // the product costs nothing, or is paid already
    bool runs = false;               // the player has this subscription
    bool collects = false;           // the subscription has a reward to collect
    int most = 1;                    // highest number of packs in one purchase

private:
    void ShowPrice(const StoreDataItem& item, const StoreItemState& state, int count, const StoreCustomer& customer);
    void ShowTags(const StoreDataItem& item, const StoreItemState& state, const std::string& customTag);
    void ShowTimer(const StoreDataItem& item, const StoreItemState& state, std::int64_t now);
    void ShowLimit(const StoreDataItem& item, const StoreItemState& state);
    void ShowSubscription(const StoreDataItem& item, const StoreItemState& state, const StoreCustomer& customer);
};
