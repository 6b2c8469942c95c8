#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Result.h"
#include "player/pricing/PricingItemCollection.h"

// The older pricing service, which a project may still use.
class PricingTool {
public:
    // Whether the game uses the older service: it has an address, and the newer one has none or is switched off.
    static bool Serves();
    static Result<PricingItemCollection> Read(const std::string& told);

    // Asks for the list of prices only if the service's version isn't the kept one. `take` gets the list, or null if
    // the kept one counts, and returns whether it has saved the list.
    using Take = std::function<bool(std::shared_ptr<PricingItemCollection>)>;
    static void Fetch(bool isKept, int timeoutInSec, Take take);
};
