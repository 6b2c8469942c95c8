#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/Result.h"
#include "player/pricing/PricingItemCollection.h"

// The older pricing service, which a project may still name. Its lists become sheets of today's form.
class PricingTool {
public:
    // It serves when it is the only one named, or as long as the variable QV_SHOULD_USE_NEW_PRICING_PLUGIN is not true.
    static bool Serves();
    static Result<PricingItemCollection> Read(const std::string& told);

    // Asks which version it has, and for the list only when that is not the one that the game keeps (`isKept`: there is
    // one). Nothing comes when the kept one counts, or none can be had. Who takes a list says whether it is on the
    // disk.
    using Take = std::function<bool(std::shared_ptr<PricingItemCollection>)>;
    static void Fetch(bool isKept, int timeoutInSec, Take take);
};
