#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"

// Sponsors' films: short video ads, mostly for a reward. A button for a film should only be shown if `Offer` isn't 0.
class Adverts {
public:
    static constexpr const char *PLACEMENT_SPEEDUP = "SpeedUp_", *PLACEMENT_SPEEDUP_VERSUS = "SpeedUp_Versus",
                                *PLACEMENT_REWARD_DOUBLER = "RewardDoubler", *PLACEMENT_FREE_ENERGY = "FreeEnergy",
                                *PLACEMENT_FREE_UPGRADE = "FreeUpgrade", *PLACEMENT_FREE_REVIVE_KIT = "FreeReviveKit",
                                *PLACEMENT_FREE_HEALTH_KIT = "FreeHealthKit", *PLACEMENT_FREE_GOLD = "FreeGold",
                                *PLACEMENT_FREE_BOOST = "FreeBoost", *PLACEMENT_FIGHT_REWARDS = "Fight_reward";

    // The reward for a film at this place: an amount, a time or a number of uses. 0 if there is no film now.
    static int Offer(const std::string& placement);
    static int OfferTime(const std::string& placement);  // `Offer` in seconds, for places whose reward is in minutes
    static int Brings(const std::string& placement);
    // Seconds until there are new films, if the player has seen all of today's. Otherwise 0.
    static std::int64_t SecondsUntilMore(const std::string& placement);
    static float Factor(const std::string& placement);  // `Offer` for places with a multiplier, such as 1.5
    static bool IsVideoAvailable(const std::string& placement);
    // `answer` is called once, and says whether the player has seen the whole film.
    static void ShowVideoRewardAd(const std::string& placement, Callback<bool> answer);

    // The offerwall: if the player watches all films for gold in a week, there is a larger gift.
    struct Offerwall {
        int seen = 0, all = 0, gold = 0;
    };
    static Offerwall ThisWeek();
    static bool CountForWeek();  // counts a film, and returns whether it completes the week's films
    static bool IsOfferwallEnabled();
    // Shows a film of the offerwall. `answer` gets whether it was the last one of the week.
    static void ShowOfferWall(Callback<bool> answer);

    // Interstitials are short films between two screens, without a reward. The shipped variables switch them off.
    static bool IsInterstitialAvailable(const std::string& placement);
    static void ShowInterstitialAd(const std::string& placement);
    // Shows the film after `delay` seconds, even if the player has opened another screen by then.
    static void ShowInterstitialAd_Delay(const std::string& placement, float delay);
};
