#pragma once
#include <string>

#include "engine/scene/Component.h"
#include "shop/StorePurchase.h"

// Sells products: it explains them, takes the money, and shows what the player has bought. It exists as long as the
// menu, because offers can appear on any screen.
class StoreCounter : public Component {
public:
    void Created() override;
    static void Buy(const StorePurchase::Order& order);
    static bool CollectShares();  // collects today's rewards from subscriptions; true: a popup shows them
    // Called when the player comes to the home page. Collects rewards and starts to show offers. `first`: for the first
    // time since the program started.
    static void Greet(bool first);

private:
    void Tell(const StorePurchase& purchase);
    bool Collect(const std::string& subscription) const;  // collects the rewards of this subscription; empty: of all
    void Refuse(const StorePurchase& purchase) const;
    // Goes on after a purchase, for example by opening the loot case that was bought.
    void Follow(const ItemInfo& bought);
    Routine ShowFurtherRewards();
    Routine Advertise();
    static Ref<StoreCounter> open;
};
