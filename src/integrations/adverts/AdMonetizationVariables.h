#pragma once
#include <string>

// What the makers have switched on of the films by remote variables, for this player.
namespace AdMonetizationVariables {

// The number of that place: how often, how much or how many. Below 1 nothing is offered there.
float GetAdMonetizationItem(const std::string& placement);

bool IsValidInstallDays();
bool IsValidInterstitialInstallDays();
bool IsValidOfferWallInstallDays();
bool IsValidXP();           // his level
bool isValidLaunchDelay();  // the program runs long enough for a break
bool canShowAdAfterRewarded(double lastFilm);
// By the money that he has spent: within the range he sees no breaks, above it nothing at all.
bool isUserDolphin();
bool isUserWhale();

}  // namespace AdMonetizationVariables
