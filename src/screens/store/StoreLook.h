#pragma once
#include <string>
#include <vector>

#include "player/store/StoreDataItem.h"

class Gacha;
class ItemInfo;

// What the player reads of a product, wherever it stands: on its tile, in its popup, beside another one. Texts that
// don't apply are empty.
struct StoreLook {
    static StoreLook Of(const StoreDataItem& item, int count = 1, const StoreCustomer& customer = StoreCustomer::Now());
    static std::string GetTitle(const StoreDataItem& item, int choice = -1);  // -1: of all choices
    static std::vector<ItemInfo> RobotsIn(const Gacha& loot);                 // that it may hold, the best first
    static std::vector<ItemInfo> RobotsIn(const StoreDataItem& item);         // likewise

    std::string title;
    std::string price, priceBefore;  // of `count` packs; before: without the discount
    std::string countBefore;         // in a pack, without the bonus
    std::string priceIcon;           // none: the price is a word, such as "Free" or "Collect"
    std::string risen;               // why it costs more than usual, and until when; or when the limit begins anew
    std::string tag, tagAlt;         // "HOT", "40% OFF"
    std::string left;                // "3/5 left", or days of a subscription
    std::string ends, again;         // the time until it goes, and until there is more of it
    std::string terms;               // what that time means, in a sentence
    std::string lock;                // the level that opens it
    bool canBuy = false;             // or collect
    bool isFree = false;             // or paid already
    bool runs = false;               // a subscription that he has
    bool collects = false;           // a share of a subscription waits
    int most = 1;                    // packs at once

private:
    void ShowPrice(const StoreDataItem& item, const StoreItemState& state, int count, const StoreCustomer& customer);
    void ShowTags(const StoreDataItem& item, const StoreItemState& state, const std::string& customTag);
    void ShowTimer(const StoreDataItem& item, const StoreItemState& state, std::int64_t now);
    void ShowLimit(const StoreDataItem& item, const StoreItemState& state);
    void ShowSubscription(const StoreDataItem& item, const StoreItemState& state, const StoreCustomer& customer);
};
