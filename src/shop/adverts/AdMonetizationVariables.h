#pragma once
#include <string>

// The developers' remote variables about films. They are read each time, because the player's country may become known
// only after the start.
namespace AdMonetizationVariables {

// The value of the variable with this name. If films are offered at a place of this name, it is the reward for one.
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
