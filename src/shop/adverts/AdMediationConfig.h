#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"

ENUM(AdType, NONE, AD_REWARD_VIDEO, AD_INTERSTITIAL, AD_OFFERWALL)

// The player, as the rules of the films see him.
struct AdViewer {
    std::string country, countryCode;  // "GERMANY", "DE"; empty while nobody knows
    float age = -1;                    // unknown
    double daysSinceStart = 0;         // his first one
    int level = 1;
    double spent = 0;  // of real money
};

// A place of the game where a film can be had.
struct QVAdPlacement {
    std::string name;
    OrderedMap<std::string, int> frequencyPerDay;           // by country, "others" for the rest; 0: as many as he likes
    std::vector<std::string> sdkOrder;                      // who is asked for a film; nobody: the usual ones
    OrderedMap<std::string, std::string> sdkPlacementKeys;  // what each of them calls this place, if not by its name
    FIELDS(name, frequencyPerDay, sdkOrder, sdkPlacementKeys)

    bool IsAdFrequencyReached(const std::string& country, int seenToday) const;
    std::string GetPlacementKeyForSDK(const std::string& source) const;
};

// Breaks between screens: after how many starts of the game, and how long after what he has just seen.
struct AdMonetizationKeys {
    int interstitialDelayOnConsecutiveLaunch = 0, interstitialDelayInSec = 0, interstitialDelayOnRewardedAdsInSec = 0,
        interstitialDelayAfterLaunchInSec = 0;
    FIELDS(interstitialDelayOnConsecutiveLaunch, interstitialDelayInSec, interstitialDelayOnRewardedAdsInSec,
           interstitialDelayAfterLaunchInSec)
};

// Who may see films, by the tier of his country: "TIER_1" to "TIER_10", and "OTHERS" for countries in no list and
// tiers without a number of their own.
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
    ByTier<Range> paidUserRangeToShowAds;  // within it he sees no breaks, above it nothing
    FIELDS(countriesTierForRewardedAds, countriesTierForInterstitialAds, minDaysToShowInterstitialAds,
           minDaysToShowRewardedAds, minUserXPToShowInterstitialAds, minUserXPToShowRewardedAds, paidUserRangeToShowAds)

    std::string GetUserTierBasedOnCountry(AdType type, const std::string& country) const;
    bool IsTierConditionsSatisfied(AdType type, const AdViewer& viewer) const;
};

// The rules of all films: who has some, who may see them, where, and how many a day.
struct AdMediationConfig {
    static constexpr bool MayBeEmpty = true;  // that is how the makers switch all films off
    bool shouldDisableAdSdksForAllCountries = false;
    int safeAgeForChildren = 13;  // below 1 it is 13, too
    std::vector<std::string> sdkNotAllowedForChildrenList, enabledCountryList, disabledCountryList, enabledAdSdk,
        defaultSdkOrderForVideoRewardAds, defaultSdkOrderForInterstitialAds;
    std::optional<AdMonetizationKeys> adMonetizationKeys;  // none: breaks may follow each other
    OrderedMap<std::string, std::vector<std::string>> enableAdSdkForCountry, disableAdSdkForCountry;
    std::vector<QVAdPlacement> placements;
    std::optional<TierWiseAdMonetizationConfig> tierWiseAdMonetizationConfig;
    FIELDS(shouldDisableAdSdksForAllCountries, safeAgeForChildren, sdkNotAllowedForChildrenList, enabledCountryList,
           disabledCountryList, enabledAdSdk, defaultSdkOrderForVideoRewardAds, defaultSdkOrderForInterstitialAds,
           adMonetizationKeys, enableAdSdkForCountry, disableAdSdkForCountry, placements, tierWiseAdMonetizationConfig)

    // A place that the rules don't name has no limit and asks the usual ones.
    QVAdPlacement GetPlacementInfo(const std::string& placement) const;
    const std::vector<std::string>& OrderFor(AdType type, const QVAdPlacement& placement) const;
    bool IsSDkEnabled(const std::string& source, const AdViewer& viewer) const {
        return WhyDisabled(source, viewer).empty();
    }
    std::string WhyDisabled(const std::string& source, const AdViewer& viewer) const;  // empty: it may be asked

private:
    bool IsSDKNotEnabledForChildren(const std::string& source, float age) const;
    bool IsSDKEnabledForCountry(const std::string& source, const std::string& countryCode) const;
};
