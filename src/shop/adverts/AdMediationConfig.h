#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(AdType, NONE, AD_REWARD_VIDEO, AD_INTERSTITIAL, AD_OFFERWALL)

struct AdViewer {
    std::string country, countryCode;  // "GERMANY" and "DE"; empty if unknown
    float age = -1;                    // -1: unknown
    double daysSinceStart = 0;         // since the game was first started
    int level = 1;
    double spent = 0;  // real money that the player has spent
};

struct QVAdPlacement {
    std::string name;
    // Most films a day, by country; "others": all other countries; 0: no limit.
    OrderedMap<std::string, int> frequencyPerDay;
    std::vector<std::string> sdkOrder;  // the sources that are asked for a film; empty: the usual ones
    OrderedMap<std::string, std::string> sdkPlacementKeys;  // each source's own name for this placement, if it has one
    FIELDS(name, frequencyPerDay, sdkOrder, sdkPlacementKeys)

    bool IsAdFrequencyReached(const std::string& country, int seenToday) const;
    std::string GetPlacementKeyForSDK(const std::string& source) const;
};

// Delays for interstitials (short films between two screens): number of game starts before the first one, and seconds
// after the start or after another film.
struct AdMonetizationKeys {
    int interstitialDelayOnConsecutiveLaunch = 0, interstitialDelayInSec = 0, interstitialDelayOnRewardedAdsInSec = 0,
        interstitialDelayAfterLaunchInSec = 0;
    FIELDS(interstitialDelayOnConsecutiveLaunch, interstitialDelayInSec, interstitialDelayOnRewardedAdsInSec,
           interstitialDelayAfterLaunchInSec)
};

// Who may see films, by tiers of countries, such as "TIER_1". "OTHERS" is for countries without a tier, and for tiers
// without a value.
struct TierWiseAdMonetizationConfig {
    template <class T>
    using ByTier = OrderedMap<std::string, T>;
    struct Range {
        std::optional<double> min, max;
        FIELDS(min, max)
    };
    ByTier<std::vector<std::string>> countriesTierForRewardedAds, countriesTierForInterstitialAds;
    ByTier<double> minDaysToShowInterstitialAds, minDaysToShowRewardedAds;
    ByTier<int> minUserXPToShowInterstitialAds, minUserXPToShowRewardedAds;
    // Real money spent: within the range there are no interstitials, above it no films at all.
    ByTier<Range> paidUserRangeToShowAds;
    FIELDS(countriesTierForRewardedAds, countriesTierForInterstitialAds, minDaysToShowInterstitialAds,
           minDaysToShowRewardedAds, minUserXPToShowInterstitialAds, minUserXPToShowRewardedAds, paidUserRangeToShowAds)

    std::string GetUserTierBasedOnCountry(AdType type, const std::string& country) const;
    bool IsTierConditionsSatisfied(AdType type, const AdViewer& viewer) const;
};

struct AdMediationConfig {
    static constexpr bool MayBeEmpty = true;  // the developers switch all films off with an empty file
    bool shouldDisableAdSdksForAllCountries = false;
    int safeAgeForChildren = 13;  // below 1 means 13, too
    std::vector<std::string> sdkNotAllowedForChildrenList, enabledCountryList, disabledCountryList, enabledAdSdk,
        defaultSdkOrderForVideoRewardAds, defaultSdkOrderForInterstitialAds;
    std::optional<AdMonetizationKeys> adMonetizationKeys;  // none: no delays
    OrderedMap<std::string, std::vector<std::string>> enableAdSdkForCountry, disableAdSdkForCountry;
    std::vector<QVAdPlacement> placements;
    std::optional<TierWiseAdMonetizationConfig> tierWiseAdMonetizationConfig;
    FIELDS(shouldDisableAdSdksForAllCountries, safeAgeForChildren, sdkNotAllowedForChildrenList, enabledCountryList,
           disabledCountryList, enabledAdSdk, defaultSdkOrderForVideoRewardAds, defaultSdkOrderForInterstitialAds,
           adMonetizationKeys, enableAdSdkForCountry, disableAdSdkForCountry, placements, tierWiseAdMonetizationConfig)

    // The rules for a place in the game where films are offered. If there are none, it has no limit and asks the usual
    // sources.
    QVAdPlacement GetPlacementInfo(const std::string& placement) const;
    const std::vector<std::string>& OrderFor(AdType type, const QVAdPlacement& placement) const;
    std::string WhyDisabled(const std::string& source, const AdViewer& viewer) const;

private:
    bool IsSDKNotEnabledForChildren(const std::string& source, float age) const;
    bool IsSDKEnabledForCountry(const std::string& source, const std::string& countryCode) const;
};
