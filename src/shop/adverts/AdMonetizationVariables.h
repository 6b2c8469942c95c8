#pragma once
#include <string>

// The developers' remote variables about films. They are read each time, because the player's country may become known
// only after the start.
namespace AdMonetizationVariables {

// The reward for a film at this place: an amount, a number of minutes or a multiplier. Where the reward is a number of
// items, a value below 1 means that there is no film.
float GetAdMonetizationItem(const std::string& placement);

bool IsValidInstallDays();
bool IsValidInterstitialInstallDays();
bool IsValidOfferWallInstallDays();
bool IsValidXP();
bool isValidLaunchDelay();  // enough time since the start for an interstitial
bool canShowAdAfterRewarded(double lastFilm);
// By the real money that the player has spent: a "dolphin" sees no interstitials, and a "whale" no films at all.
bool isUserDolphin();
bool isUserWhale();

}  // namespace AdMonetizationVariables
