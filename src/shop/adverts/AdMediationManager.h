#pragma once
#include <string>

#include "engine/base/Event.h"
#include "shop/adverts/AdMediationConfig.h"

// A source of films: the game's own sponsors, or a platform's ad service.
class QVAdSDK {
public:
    enum class End { Seen, Closed, Missing };  // Missing: there was no film after all

    virtual ~QVAdSDK() = default;
    // `placement` is the source's own name for the place.
    virtual bool IsAdAvailable(AdType type, const std::string& placement) const = 0;
    virtual void ShowAd(AdType type, const std::string& placement, Callback<End> answer) = 0;
};

class AdMediationManager {
public:
    // Counts this start of the game, and reads the rules for films; an age below 0 is unknown.
    static void InitializeAdMediation(float currentAge);
    static void RegisterAdSDK(std::string name, QVAdSDK& source);  // `source` must exist until the program ends

    static bool IsAdAvailable(AdType type, const std::string& placement);
    static bool HasSeenAllToday(const std::string& placement);
    // `answer` is called once, and says whether the player has seen the whole film.
    static void ShowAd(AdType type, const std::string& placement, Callback<bool> answer);

private:
    static void AskNext();
};
