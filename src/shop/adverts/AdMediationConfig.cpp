#include "shop/adverts/AdMediationConfig.h"

#include <algorithm>
#include <ranges>

#include "engine/base/Text.h"

namespace {

using engine::EqualsIgnoreCase;

bool Contains(const std::vector<std::string>& list, const std::string& text) {
    return std::ranges::any_of(list, [&](const std::string& entry) { return EqualsIgnoreCase(entry, text); });
}

// Finds a name in upper or lower case, or returns null. If a name appears twice, the last entry counts.
template <class T>
const T* Find(const OrderedMap<std::string, T>& map, const std::string& name) {
    for (auto& [key, value] : std::views::reverse(map))
        if (EqualsIgnoreCase(key, name)) return &value;
    return nullptr;
}

template <class T>
T OfTier(const OrderedMap<std::string, T>& map, const std::string& tier) {
    const T* value = Find(map, tier);
    if (!value) value = Find(map, "OTHERS");
    return value ? *value : T();
}

}  // namespace

bool QVAdPlacement::IsAdFrequencyReached(const std::string& country, int seenToday) const {
    const int* most = country.empty() ? nullptr : Find(frequencyPerDay, country);
    if (!most) most = Find(frequencyPerDay, "others");
    return most && *most > 0 && seenToday >= *most;
}

std::string QVAdPlacement::GetPlacementKeyForSDK(const std::string& source) const {
    const std::string* key = Find(sdkPlacementKeys, source);
    return key ? *key : name;
}

std::string TierWiseAdMonetizationConfig::GetUserTierBasedOnCountry(AdType type, const std::string& country) const {
    for (auto& [tier, countries] :
         type == AdType::AD_INTERSTITIAL ? countriesTierForInterstitialAds : countriesTierForRewardedAds)
        if (!country.empty() && tier != "OTHERS" && Contains(countries, country)) return tier;
    return "OTHERS";
}

bool TierWiseAdMonetizationConfig::IsTierConditionsSatisfied(AdType type, const AdViewer& viewer) const {
    bool isBreak = type == AdType::AD_INTERSTITIAL;
    std::string tier = GetUserTierBasedOnCountry(type, viewer.country);
    if (viewer.daysSinceStart < OfTier(isBreak ? minDaysToShowInterstitialAds : minDaysToShowRewardedAds, tier) ||
        viewer.level < OfTier(isBreak ? minUserXPToShowInterstitialAds : minUserXPToShowRewardedAds, tier))
        return false;
    Range range = OfTier(paidUserRangeToShowAds, tier);
    if (!range.min || !range.max) return true;
    bool isWithin = *range.min <= viewer.spent && viewer.spent <= *range.max;
    return isWithin ? !isBreak : viewer.spent < *range.max;
}

QVAdPlacement AdMediationConfig::GetPlacementInfo(const std::string& placement) const {
    for (const QVAdPlacement& known : placements)
        if (EqualsIgnoreCase(known.name, placement)) return known;
    return {placement, {}, {}, {}};
}

const std::vector<std::string>& AdMediationConfig::OrderFor(AdType type, const QVAdPlacement& placement) const {
    if (!placement.sdkOrder.empty()) return placement.sdkOrder;
    return type == AdType::AD_INTERSTITIAL ? defaultSdkOrderForInterstitialAds : defaultSdkOrderForVideoRewardAds;
}

bool AdMediationConfig::IsSDKNotEnabledForChildren(const std::string& source, float age) const {
    bool isChild = age >= 0 && age < float(safeAgeForChildren < 1 ? 13 : safeAgeForChildren);
    return isChild && Contains(sdkNotAllowedForChildrenList, source);
}

// Whether this source of sponsors' films may be used in the player's country. A list of allowed countries counts before
// a list of forbidden ones. As long as the country is unknown, no source may be used.
bool AdMediationConfig::IsSDKEnabledForCountry(const std::string& source, const std::string& countryCode) const {
    if (countryCode.empty()) return false;
    if (auto* only = Find(enableAdSdkForCountry, source); only && !only->empty()) return Contains(*only, countryCode);
    auto* never = Find(disableAdSdkForCountry, source);
    return !never || !Contains(*never, countryCode);
}

std::string AdMediationConfig::WhyDisabled(const std::string& source, const AdViewer& viewer) const {
    const bool isOpen =
        Contains(enabledCountryList, viewer.countryCode) || !Contains(disabledCountryList, viewer.countryCode);
    return !Contains(enabledAdSdk, source)                       ? "isn't listed"
           : IsSDKNotEnabledForChildren(source, viewer.age)      ? "isn't for children"
           : !IsSDKEnabledForCountry(source, viewer.countryCode) ? "isn't for " + viewer.countryCode
           : shouldDisableAdSdksForAllCountries                  ? "is off, as all are"
           : !isOpen                                             ? "is off, as all are in " + viewer.countryCode
                                                                 : "";
}
