#include "shop/adverts/AdMonetizationVariables.h"

#include <algorithm>
#include <utility>

#include "config/PluginsManager.h"
#include "config/QVCountryUtil.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "player/store/StoreCustomer.h"

namespace {

int Number(const std::string& name) { return PluginsManager::GetVariableInt(name); }

// The end of a variable's name for the tier of the player's country, such as "_TIER2". Empty if there is no tier.
std::string Tier(const char* lists) {
    for (int tier = 1; tier <= 3; ++tier) {
        std::string countries = PluginsManager::GetVariableValue(lists + std::to_string(tier));
        for (const std::string& code : Split(countries, ','))
            if (!Trim(code).empty() && engine::EqualsIgnoreCase(Trim(code), Trim(QVCountryUtil::GetCountryCode())))
                return "_TIER" + std::to_string(tier);
    }
    return "";
}

std::pair<double, double> DolphinRange() {
    std::vector<std::string> ends = Split(PluginsManager::GetVariableValue("DOLPHIN_USER_RANGE"), '-');
    ends.resize(2);
    return {ParseInt(ends[0], 0), ParseInt(ends[1], 0)};
}

}  // namespace

namespace AdMonetizationVariables {

float GetAdMonetizationItem(const std::string& placement) {
    return std::max(float(ParseFloat(PluginsManager::GetVariableValue(placement), 0)), 0.0f);
}

bool IsValidInstallDays() {
    return StoreCustomer::Now().installDays >= Number("AD_MONETIZATION_MIN_DAYS" + Tier("COUNTRY_TIER"));
}
bool IsValidInterstitialInstallDays() {
    return StoreCustomer::Now().installDays >= Number("INTERSTITIAL_MIN_DAYS" + Tier("INTERSTITIAL_COUNTRY_TIER"));
}
bool IsValidOfferWallInstallDays() { return StoreCustomer::Now().installDays >= Number("OFFER_WALL_INSTALL_DAYS"); }
bool IsValidXP() { return StoreCustomer::Now().level >= Number("AD_MONETIZATION_MIN_XP" + Tier("COUNTRY_TIER")); }
bool isValidLaunchDelay() { return Time::Unscaled() >= Number("INTERSTITIAL_LAUNCH_DELAY") * 60; }
bool canShowAdAfterRewarded(double lastFilm) {
    return Time::Unscaled() >= lastFilm + Number("DELAY_INTERSTITIAL_ON_REWARDED_ADS") * 60;
}

bool isUserDolphin() {
    auto [from, to] = DolphinRange();
    double spent = StoreCustomer::Now().amountSpent;
    return from <= spent && spent <= to;
}
bool isUserWhale() { return StoreCustomer::Now().amountSpent > DolphinRange().second; }

}  // namespace AdMonetizationVariables
