#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "shop/StorePurchase.h"

// Whoever wants a product comes here: it explains it, takes the money and tells what the player has got. It is there
// while the menu is, whatever screen is shown, since offers come everywhere.
class StoreCounter : public Component {
public:
    void Created() override;
    static void Buy(const StorePurchase::Order& order);
    static bool CollectShares();  // what his subscriptions bring today; true when it is told
    // The player comes home: what came due meanwhile, and what is on offer. `first`: in this run.
    static void Greet(bool first);

private:
    void Tell(const StorePurchase& purchase);
    bool Collect(const std::string& subscription) const;  // empty: all of them
    void Refuse(const StorePurchase& purchase) const;
    void Follow(const ItemInfo& bought);  // once he has seen it
    Routine ShowFurtherRewards();
    Routine Advertise();
    static Ref<StoreCounter> open;
};
