#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class PopUpBase;
enum class PopupButtonClick : int;
ENUM(RateUsAnswer, RateUs, MayBeLater, NoThanks)

// When to ask the player for a rating: after some fights, again when he puts it off, never again once he has answered.
// The page for it is RATEUS_STORE_URL, without one that of the service.
class RateUsManager : public engine::Tracked {
public:
    static inline Event<RateUsAnswer> OnAnswered;
    std::string URL;

    void Load();
    void Save() const;
    void UpdateBackendVars();  // what the makers have set; after Load
    void DeletePrefs();        // a newer version may be asked about anew

    void CountFight(bool won, bool isLeft = false);  // one that he gives up tells him little of the game
    // True when it asks; never after a defeat, when he would rate that.
    bool ShowPopup();

private:
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void AskLater();

    int rateLaterCount = 5, rateLaterCounter = 0;  // how often he may put it off, and has
    std::int64_t timePeriodBetweenInSeconds = 60, rateUsTimer = 0;
    int fightCountPerSession = 2, fightCounterPerSession = 0;
    bool hasJustLost = false;
};
