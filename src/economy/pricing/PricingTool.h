#pragma once
#include <string>

#include "economy/pricing/PricingPlugin.h"
#include "engine/base/Result.h"

// The older pricing service, which a project may still name. Its lists become sheets of today's form.
class PricingTool {
public:
    // It serves when it is the only one named, or as long as the variable QV_SHOULD_USE_NEW_PRICING_PLUGIN is not true.
    static bool Serves();
    static std::string Url();
    static std::string Request();
    static Result<PricingItemCollection> Read(const std::string& told);
};
