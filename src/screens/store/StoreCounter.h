#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "shop/StorePurchase.h"

// Sells products: it explains them, takes the money, and shows what the player has bought.
class StoreCounter : public Component {
public:
    void Created() override;
    static void Buy(const StorePurchase::Order& order);
    static bool CollectShares();  // collects today's rewards from subscriptions; true if a popup shows them
    // Collects rewards and suggests offers on the home page. `first`: the player sees that page for the first time in
    // this session.
    static void Greet(bool first);

private:
    void Tell(const StorePurchase& purchase);
    bool Collect(const std::string& subscription) const;  // an empty text means all subscriptions
    void Refuse(const StorePurchase& purchase) const;
    void Follow(const ItemInfo& bought);
    Routine ShowFurtherRewards();
    Routine Advertise();
    static Ref<StoreCounter> open;
};
