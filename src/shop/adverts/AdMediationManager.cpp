#include "shop/adverts/AdMediationManager.h"

#include <map>

#include "config/GameSwitches.h"
#include "config/GameVariableAPI.h"
#include "config/QVCountryUtil.h"
#include "config/iCDNZuvioJSON.h"
#include "core/GameClock.h"
#include "core/LocalTime.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "platform/prefs/QVPlayerPref.h"
#include "player/store/StoreCustomer.h"

namespace {

constexpr const char *FileName = "qv_ad_mediation_config.txt", *Age = "QV_AD_MEDIATION_CURRENT_AGE",
                     *FirstStart = "QV_Ad_First_Launch_Date", *ThisStart = "qv_ad_monetization_session_start_time",
                     *Starts = "qv_ad_monetization_user_session_count",
                     *LastFilm = "qv_ad_monetization_last_rewarded_shown_time",
                     *LastBreak = "qv_ad_monetization_last_interstitial_shown_time",
                     *CountOfDay = "QV_AD_FREQUENCY_COUNT_FOR_DAYS_", *DayOfCount = "QV_AD_FREQUENCY_COUNT_DATE_";

std::map<std::string, QVAdSDK*>& Sources() {
    // Created on first use, because sources may register before main() begins.
    static auto* all = new std::map<std::string, QVAdSDK*>;
    return *all;
}

struct Request {
    AdType type{};
    QVAdPlacement placement;
    std::vector<std::string> order;
    Callback<bool> answer;
    std::size_t next = 0;
    int turn = 0;  // number of the request to a source; late answers to older requests are ignored
};
std::optional<Request> current;
int turns = 0;
Ptr<AdMediationConfig> rules;
[[maybe_unused]] const bool advertsReset = (engine::OnReset([] { current.reset(), rules.Reset(); }), true);

DateTime Moment(const std::string& key) {
    return DateTime::FromUnixMilliseconds(ParseLong(QVPlayerPref::GetString(key), 0));
}
void Mark(const std::string& key) { QVPlayerPref::SetString(key, std::to_string(LocalTime().UnixMilliseconds())); }
double SecondsSince(const std::string& key) {
    const std::int64_t now = LocalTime().UnixSeconds();
    return double(now - GameClock::Past(Moment(key).UnixSeconds(), now));
}

int SeenToday(const std::string& placement) {
    bool isToday = Moment(DayOfCount + placement).Date() == LocalTime().Date();
    return isToday ? QVPlayerPref::GetInt(CountOfDay + placement) : 0;
}
void CountAsSeen(const std::string& placement) {
    int seen = SeenToday(placement) + 1;
    if (seen == 1) Mark(DayOfCount + placement);
    QVPlayerPref::SetInt(CountOfDay + placement, seen);
}

// "ZZ" if the service couldn't tell the player's country.
std::string CountryCode() {
    return QVPlayerPref::GetString("QV_PLUGINS_COUNTRY_NONE").empty() ? QVCountryUtil::GetCountryCode() : "ZZ";
}

AdViewer Viewer() {
    StoreCustomer player = StoreCustomer::Now();
    std::string country = GameSwitches::Now().m_AdCountry;
    return {.country = country.empty() ? QVCountryUtil::GetCountry() : country,
            .countryCode = CountryCode(),
            .age = QVPlayerPref::GetFloat(Age, -1),
            .daysSinceStart = QVPlayerPref::HasKey(FirstStart) ? SecondsSince(FirstStart) / 86400 : 0,
            .level = player.level,
            .spent = player.amountSpent};
}

bool IsTimeForABreak(const AdMonetizationKeys& keys) {
    return QVPlayerPref::GetInt(Starts) > keys.interstitialDelayOnConsecutiveLaunch &&
           SecondsSince(ThisStart) > keys.interstitialDelayAfterLaunchInSec &&
           SecondsSince(LastFilm) > keys.interstitialDelayOnRewardedAdsInSec &&
           SecondsSince(LastBreak) > keys.interstitialDelayInSec;
}

// Logs why `placement` offers a film or none, but only when the reason changes.
void TellWhy(const std::string& placement, const std::string& why) {
    static engine::OrderedMap<std::string, std::string> told;
    if (std::exchange(told[placement], why) != why) Log::Debug("Films", "{}: {}", placement, why);
}

std::string WhyNone(AdType type, const QVAdPlacement& placement, const AdViewer& viewer) {
    auto& tiers = rules->tierWiseAdMonetizationConfig;
    if (tiers && !tiers->IsTierConditionsSatisfied(type, viewer))
        return fmt::format("the player's tier has none (level {}, spent {}, day {})", viewer.level, viewer.spent,
                           int(viewer.daysSinceStart));
    auto& pace = rules->adMonetizationKeys;
    if (type == AdType::AD_INTERSTITIAL && pace && !IsTimeForABreak(*pace)) return "it is too soon for another break";
    const int seen = SeenToday(placement.name);
    return placement.IsAdFrequencyReached(viewer.country, seen) ? fmt::format("{} were enough today", seen) : "";
}

std::vector<std::string> Allowed(AdType type, const QVAdPlacement& placement) {
    std::vector<std::string> allowed;
    std::string reasons;
    AdViewer viewer = Viewer();
    if (std::string why = WhyNone(type, placement, viewer); !why.empty()) return TellWhy(placement.name, why), allowed;
    for (const std::string& name : rules->OrderFor(type, placement))
        if (std::string why = rules->WhyDisabled(name, viewer); !why.empty()) reasons += " " + name + " " + why + ".";
        else if (Sources().contains(ToUpper(name))) allowed.push_back(ToUpper(name));
    TellWhy(placement.name, allowed.empty() ? "no source may show one." + reasons : "may come");
    return allowed;
}

// Reads the rules for sponsors' films. If those from the service are broken, the shipped ones count.
void ReadRules() { rules = iCDNZuvioJSON::GetObject<AdMediationConfig>(FileName); }
void OnFileFetched(const std::string& name) {
    if (name == FileName) ReadRules();
}
[[maybe_unused]] const bool hears = (GameVariableAPI::OnFileFetched.Add(&OnFileFetched), true);

}  // namespace

// A restart within the program counts as a start, too.
void AdMediationManager::InitializeAdMediation(float currentAge) {
    QVPlayerPref::SetInt(Starts, QVPlayerPref::GetInt(Starts) + 1);
    QVPlayerPref::SetFloat(Age, currentAge);
    Mark(ThisStart);
    if (!QVPlayerPref::HasKey(FirstStart)) Mark(FirstStart);
    ReadRules();
}

void AdMediationManager::RegisterAdSDK(std::string name, QVAdSDK& source) { Sources()[ToUpper(name)] = &source; }

bool AdMediationManager::IsAdAvailable(AdType type, const std::string& placement) {
    if (!rules) TellWhy(placement, "there are no rules");
    if (!rules || placement.empty()) return false;
    QVAdPlacement place = rules->GetPlacementInfo(placement);
    for (const std::string& name : Allowed(type, place))
        if (Sources()[name]->IsAdAvailable(type, place.GetPlacementKeyForSDK(name))) return true;
    return false;
}

bool AdMediationManager::HasSeenAllToday(const std::string& placement) {
    if (!rules || placement.empty()) return false;
    QVAdPlacement place = rules->GetPlacementInfo(placement);
    return place.IsAdFrequencyReached(Viewer().country, SeenToday(place.name));
}

void AdMediationManager::ShowAd(AdType type, const std::string& placement, Callback<bool> answer) {
    if (!rules || placement.empty() || current) return answer(false);
    QVAdPlacement place = rules->GetPlacementInfo(placement);
    current = {type, place, Allowed(type, place), std::move(answer)};
    AskNext();
}

void AdMediationManager::AskNext() {
    Request& request = *current;
    if (request.next >= request.order.size()) {
        Callback<bool> answer = request.answer;
        current.reset();
        return answer(false);
    }
    const std::string name = request.order[request.next++];
    Mark(request.type == AdType::AD_INTERSTITIAL ? LastBreak : LastFilm);
    request.turn = ++turns;
    Sources()[name]->ShowAd(request.type, request.placement.GetPlacementKeyForSDK(name),
                            [turn = turns](QVAdSDK::End end) {
                                if (!current || current->turn != turn) return;
                                if (end == QVAdSDK::End::Missing) return AskNext();
                                Request done = *std::exchange(current, std::nullopt);
                                if (end == QVAdSDK::End::Seen) CountAsSeen(done.placement.name);
                                done.answer(end == QVAdSDK::End::Seen);
                            });
}
