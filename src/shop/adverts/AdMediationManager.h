#pragma once
#include <string>

#include "engine/base/Event.h"
#include "shop/adverts/AdMediationConfig.h"

// Somebody who has films to show: the game's own sponsors, or a platform's service. Nothing is asked to be loaded
// ahead: the sponsors' films are installed, and a service knows best when to fetch its own. What a film brings is the
// game's business (Adverts::Offer), so none names a reward, or sells anything.
class QVAdSDK {
public:
    enum class End { Seen, Closed, Missing };  // missing: there is none after all

    virtual ~QVAdSDK() = default;
    // The place goes by the name that the rules have for it there.
    virtual bool IsAdAvailable(AdType type, const std::string& placement) const = 0;
    virtual void ShowAd(AdType type, const std::string& placement, Callback<End> answer) = 0;
};

// Finds a film for a place of the game by the makers' rules, and keeps count of what the player has seen. One plays at
// a time.
class AdMediationManager {
public:
    static void InitializeAdMediation(float currentAge);           // at each start of the game; below 0: unknown
    static void RegisterAdSDK(std::string name, QVAdSDK& source);  // for as long as the program runs

    static bool IsAdAvailable(AdType type, const std::string& placement);
    static bool HasSeenAllToday(const std::string& placement);
    // The answer always comes, once: whether he has seen all of it.
    static void ShowAd(AdType type, const std::string& placement, Callback<bool> answer);

private:
    static void AskNext();
};
