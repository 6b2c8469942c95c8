#include "Test.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "platform/prefs/QVPlayerPref.h"
#include "shop/adverts/AdMediationManager.h"

namespace {

using End = QVAdSDK::End;

TEST(Adverts, TheDevelopersRulesDecideWhoMaySeeFilms) {
    auto player = [](float age = -1, double spent = 0) { return AdViewer{"GERMANY", "DE", age, 2, 5, spent}; };
    struct {
        const char* rules;
        AdViewer viewer;
        bool films, interstitials;
    } cases[] = {
        {R"({})", player(), true, true},
        {R"({})", {"", "", -1, 2, 5, 0}, false, false},  // the country is unknown and may be a forbidden one
        {R"({"shouldDisableAdSdksForAllCountries": true, "enabledCountryList": ["DE"]})", player(), false, false},
        {R"({"sdkNotAllowedForChildrenList": ["a"]})", player(12.9f), false, false},
        {R"({"sdkNotAllowedForChildrenList": ["a"], "safeAgeForChildren": 0})", player(13), true, true},
        {R"({"sdkNotAllowedForChildrenList": ["a"]})", player(), true, true},  // the age is unknown
        {R"({"disabledCountryList": ["DE"]})", player(), false, false},
        {R"({"disabledCountryList": ["DE"], "enabledCountryList": ["DE"]})", player(), true, true},
        {R"({"disableAdSdkForCountry": {"A": ["DE"]}})", player(), false, false},
        {R"({"disableAdSdkForCountry": {"A": ["DE"]}, "enableAdSdkForCountry": {"A": ["DE"]}})", player(), true, true},
        {R"({"enableAdSdkForCountry": {"A": ["FR"]}})", player(), false, false},
        {R"({"tierWiseAdMonetizationConfig": {"minDaysToShowRewardedAds": {"OTHERS": 3}}})", player(), false, true},
        {R"({"tierWiseAdMonetizationConfig": {"countriesTierForRewardedAds": {"TIER_2": ["Germany"]},
             "minDaysToShowRewardedAds": {"OTHERS": 3, "TIER_2": 1}}})",
         player(), true, true},
        {R"({"tierWiseAdMonetizationConfig": {"minUserXPToShowInterstitialAds": {"TIER_1": 1, "OTHERS": 6}}})",
         player(), true, false},
        {R"({"tierWiseAdMonetizationConfig": {"paidUserRangeToShowAds": {"OTHERS": {"min": 1, "max": 50}}}})", player(),
         true, true},
        {R"({"tierWiseAdMonetizationConfig": {"paidUserRangeToShowAds": {"OTHERS": {"min": 1, "max": 50}}}})",
         player(-1, 50), true, false},
        {R"({"tierWiseAdMonetizationConfig": {"paidUserRangeToShowAds": {"OTHERS": {"min": 1, "max": 50}}}})",
         player(-1, 51), false, false},
    };
    for (auto& [text, viewer, films, interstitials] : cases) {
        AdMediationConfig rules;
        rules.enabledAdSdk = {"a"};
        ASSERT_TRUE(ReadJson(text, rules)) << text;
        auto& tiers = rules.tierWiseAdMonetizationConfig;
        auto may = [&, &viewer = viewer](AdType type) {
            return rules.WhyDisabled("A", viewer).empty() && (!tiers || tiers->IsTierConditionsSatisfied(type, viewer));
        };
        EXPECT_EQ(may(AdType::AD_REWARD_VIDEO), films) << text;
        EXPECT_EQ(may(AdType::AD_INTERSTITIAL), interstitials) << text;
    }
}

TEST(Adverts, TheNumberOfFilmsPerDayDependsOnTheCountry) {
    QVAdPlacement place;
    ASSERT_TRUE(ReadJson(R"({"frequencyPerDay": {"others": 3, "GERMANY": 0, "FRANCE": 5, "France": 1}})", place));
    EXPECT_TRUE(place.IsAdFrequencyReached("", 3));
    EXPECT_FALSE(place.IsAdFrequencyReached("spain", 2));
    EXPECT_FALSE(place.IsAdFrequencyReached("germany", 99)) << "0 means no limit";
    EXPECT_TRUE(place.IsAdFrequencyReached("FRANCE", 1));
}

// Answers each request for a film twice. With `holds`, it only keeps the callback in `waiting`.
struct Source : QVAdSDK {
    bool IsAdAvailable(AdType, const std::string&) const override { return true; }
    void ShowAd(AdType, const std::string&, Callback<End> answer) override {
        ++shown;
        waiting = answer;
        if (holds) return;
        answer(end);
        answer(End::Seen);
    }
    End end = End::Seen;
    bool holds = false;
    int shown = 0;
    Callback<End> waiting;
};

TEST(Adverts, EachRequestForAFilmIsAnsweredOnceAndOnlySeenFilmsCount) {
    static Source source;  // static, because it stays registered
    AdMediationManager::RegisterAdSDK("SPONSORS", source);
    GameClock::SetTest(1'800'000'000);
    QVPlayerPref::SetString("QV_PLUGINS_COUNTRY_CODE", "DE");
    AdMediationManager::InitializeAdMediation(-1);
    int answers = 0, seen = 0;
    auto show = [&] {
        AdMediationManager::ShowAd(AdType::AD_REWARD_VIDEO, "FreeGold", [&](bool whole) { ++answers, seen += whole; });
    };
    auto available = [] { return AdMediationManager::IsAdAvailable(AdType::AD_REWARD_VIDEO, "freegold"); };
    source.end = End::Closed;
    for (int i = 0; i < 5; ++i) show();
    source.end = End::Missing;
    show();
    EXPECT_EQ(seen, 0);
    EXPECT_EQ(answers, 6);
    EXPECT_TRUE(available()) << "films that weren't seen must not count";

    source.end = End::Seen, source.holds = true;
    show();
    show();
    EXPECT_EQ(answers, 7) << "a second film must be refused while one plays";
    source.waiting(End::Seen);
    EXPECT_EQ(answers, 8);
    source.holds = false;
    show();
    EXPECT_EQ(seen, 2);
    EXPECT_FALSE(available()) << "the limit of two films per day is reached";
    int before = source.shown;
    show();
    EXPECT_EQ(answers, 10);
    EXPECT_EQ(source.shown, before);
    GameClock::SetTest(1'800'000'000 + 86400);
    EXPECT_TRUE(available());
    GameClock::SetTest(0);
    engine::Reset();
}

}  // namespace
