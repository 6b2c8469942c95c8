#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Result.h"
#include "player/pricing/PricingItemCollection.h"

// The older pricing service, which a project may still use. Converts its lists into price sheets.
class PricingTool {
public:
    // Whether this service is used: it has an address, and the newer one has none or is switched off.
    static bool Serves();
    static Result<PricingItemCollection> Read(const std::string& told);

    // Asks for the service's version, and for the list only if its version isn't the kept one. `isKept` says whether
    // there is a kept list. `take` gets the list, or null if the kept one counts. It returns whether the list was
    // saved.
    using Take = std::function<bool(std::shared_ptr<PricingItemCollection>)>;
    static void Fetch(bool isKept, int timeoutInSec, Take take);
};
