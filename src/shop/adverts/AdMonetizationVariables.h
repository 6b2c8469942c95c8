#pragma once
#include <string>

// What the makers have switched on of the films by remote variables, for this player. They are read each time: his
// country may be known only after the start, and what is switched off is off at once.
namespace AdMonetizationVariables {

// The number of that place: how often, how much or how many. Below 1 nothing is offered there, since half a thing can't
// be given; of minutes and multipliers a part will do.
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
