#include "shop/adverts/Adverts.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "config/Localization.h"
#include "config/PluginsManager.h"
#include "core/Currency.h"
#include "core/LocalTime.h"
#include "core/PerRun.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "platform/internet/Online.h"
#include "player/TutorialProgressionData.h"
#include "player/items/PrizeWorth.h"
#include "shop/adverts/AdMediationManager.h"
#include "shop/adverts/AdMonetizationVariables.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

using namespace AdMonetizationVariables;

namespace {

constexpr double Never = -1e9, BetweenFilms = 5;
constexpr float MaxReward = 10000;
PerRun<double> lastFilm = Never;  // when `ShowVideoRewardAd` last began a film
PerRun<bool> isToldToWait;        // the player was told to wait for the next film

// Films are off until the player has finished this tutorial.
bool HasBegun() { return TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1); }

int AsPrize(const std::string& placement, float number) {
    const int amount = int(std::min(number, MaxReward));
    const bool isGold = placement == Adverts::PLACEMENT_FREE_GOLD && amount > 0;
    return isGold ? MoneyFor(eCurrency::Gold, amount, PrizeMinutes::Small) : amount;
}

}  // namespace

float Adverts::Factor(const std::string& placement) {
    float number = GetAdMonetizationItem(placement);
    return number > 0 && IsVideoAvailable(placement) ? std::min(number, MaxReward) : 0;
}
int Adverts::Offer(const std::string& placement) { return AsPrize(placement, Factor(placement)); }
int Adverts::OfferTime(const std::string& placement) { return int(Factor(placement) * 60); }
int Adverts::Brings(const std::string& placement) { return AsPrize(placement, GetAdMonetizationItem(placement)); }

std::int64_t Adverts::SecondsUntilMore(const std::string& placement) {
    constexpr std::int64_t Day = 86400;
    return Brings(placement) > 0 && AdMediationManager::HasSeenAllToday(placement)
               ? Day - LocalTime().UnixSeconds() % Day
               : 0;
}

bool Adverts::IsVideoAvailable(const std::string& placement) {
    return HasBegun() && AdMediationManager::IsAdAvailable(AdType::AD_REWARD_VIDEO, placement) &&
           IsValidInstallDays() && IsValidXP() && !isUserWhale() && Online();
}

void Adverts::ShowVideoRewardAd(const std::string& placement, Callback<bool> answer) {
    if (!Online())
        PopupManager::Ask("PanelPopupOk", "Offline",
                          {.title = Localize("k_POP_NETWORK_HEADER"),
                           .body = Localize("k_POP_NETWORK_INACTIVE"),
                           .center = Localize("k_BUTTON_RETRY"),
                           .inFront = true});
    if (!IsVideoAvailable(placement)) return answer(false);
    if (double left = lastFilm + BetweenFilms - Time::Unscaled(); left > 0) {
        if (!isToldToWait)
            PanelNotificationTextEvents::AttemptShowText(Localize("k_FILM_SOON", int(std::ceil(left))), 3);
        isToldToWait = true;
        return answer(false);
    }
    lastFilm = Time::Unscaled();
    isToldToWait = false;
    AdMediationManager::ShowAd(AdType::AD_REWARD_VIDEO, placement, std::move(answer));
}

namespace {

constexpr const char *Week = "OfferwallWeek", *Seen = "OfferwallSeen";

int WeekNow() {  // weeks begin on Mondays
    return int((LocalTime().UnixSeconds() / 86400 + 3) / 7);
}

}  // namespace

Adverts::Offerwall Adverts::ThisWeek() {
    return {Settings::GetInt(Week) == WeekNow() ? Settings::GetInt(Seen) : 0,
            int(GetAdMonetizationItem("OFFER_WALL_FILMS")),
            MoneyFor(eCurrency::Gold, int(GetAdMonetizationItem("OFFER_WALL_CREDITS")), PrizeMinutes::Small)};
}

bool Adverts::IsOfferwallEnabled() {
    Offerwall week = ThisWeek();
    return week.seen < week.all && HasBegun() && IsValidOfferWallInstallDays() && !isUserWhale() && Online() &&
           AdMediationManager::IsAdAvailable(AdType::AD_OFFERWALL, "offerwall");
}

bool Adverts::CountForWeek() {
    Offerwall week = ThisWeek();
    const bool isLast = week.seen + 1 == week.all;
    if (week.seen >= week.all || (isLast && !IsValidOfferWallInstallDays())) return false;
    Settings::SetInt(Seen, week.seen + 1);
    Settings::SetInt(Week, WeekNow());
    return isLast;
}

void Adverts::ShowOfferWall(Callback<bool> answer) {
    if (!IsOfferwallEnabled()) return answer(false);
    AdMediationManager::ShowAd(AdType::AD_OFFERWALL, "offerwall",
                               [answer](bool seen) { answer(seen && CountForWeek()); });
}

bool Adverts::IsInterstitialAvailable(const std::string& placement) {
    return !isUserDolphin() && !isUserWhale() && HasBegun() && IsValidInterstitialInstallDays() && IsValidXP() &&
           isValidLaunchDelay() && canShowAdAfterRewarded(lastFilm) &&
           AdMediationManager::IsAdAvailable(AdType::AD_INTERSTITIAL, placement) && Online();
}

void Adverts::ShowInterstitialAd(const std::string& placement) {
    if (IsInterstitialAvailable(placement)) AdMediationManager::ShowAd(AdType::AD_INTERSTITIAL, placement, {});
}

void Adverts::ShowInterstitialAd_Delay(const std::string& placement, float delay) {
    if (isUserDolphin() || isUserWhale()) return;
    PluginsManager::Initialize().CallLater("break", delay, [placement] { ShowInterstitialAd(placement); });
}
