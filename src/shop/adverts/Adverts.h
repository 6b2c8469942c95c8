#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Event.h"

// Films of sponsors, as the screens ask for them. A button for a film stands only where `Offer` gives a number; who has
// seen all of it gets his reward from that screen (FilmReward.h).
class Adverts {
public:
    // Places, named as in the makers' rules and variables.
    static constexpr const char *PLACEMENT_SPEEDUP = "SpeedUp_", *PLACEMENT_SPEEDUP_VERSUS = "SpeedUp_Versus",
                                *PLACEMENT_REWARD_DOUBLER = "RewardDoubler", *PLACEMENT_FREE_ENERGY = "FreeEnergy",
                                *PLACEMENT_FREE_UPGRADE = "FreeUpgrade", *PLACEMENT_FREE_REVIVE_KIT = "FreeReviveKit",
                                *PLACEMENT_FREE_HEALTH_KIT = "FreeHealthKit", *PLACEMENT_FREE_GOLD = "FreeGold",
                                *PLACEMENT_FREE_BOOST = "FreeBoost", *PLACEMENT_FIGHT_REWARDS = "Fight_reward";

    // How much, how many or how often a film brings there; 0 while none can be had.
    static int Offer(const std::string& placement);
    static int OfferTime(const std::string& placement);  // the same in seconds, where a number means minutes
    static int Brings(const std::string& placement);     // the same, also while there is none
    static std::int64_t SecondsUntilMore(const std::string& placement);  // when all of today are seen; otherwise 0
    static float Factor(const std::string& placement);                   // the same, where it multiplies: 1.5 times
    static bool IsVideoAvailable(const std::string& placement);
    // The answer always comes, once: whether he has seen all of it. Closed early it costs nothing: he may try again.
    static void ShowVideoRewardAd(const std::string& placement, Callback<bool> answer);

    // All films for gold of a week, one at a time, for a larger present. It stands in for the walls of offers that ask
    // for other programs to be installed: a desktop has none.
    struct Offerwall {
        int seen = 0, all = 0, gold = 0;
    };
    static Offerwall ThisWeek();
    static bool CountForWeek();                        // one more is seen; whether that was the last
    static bool IsOfferwallEnabled();                  // not yet all of them
    static void ShowOfferWall(Callback<bool> answer);  // the next one; whether that was the last

    // A short film between two screens, without a reward. With the shipped variables nobody ever sees one.
    static bool IsInterstitialAvailable(const std::string& placement);
    static void ShowInterstitialAd(const std::string& placement);
    static void ShowInterstitialAd_Delay(const std::string& placement, float delay);  // also when he has gone on
};
