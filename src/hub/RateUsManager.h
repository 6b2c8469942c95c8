#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Enum.h"
#include "engine/base/Event.h"

class PopUpBase;
enum class PopupButtonClick : int;
ENUM(RateUsAnswer, RateUs, MayBeLater, NoThanks)

// Decides when to ask the player for a rating. The page for it is RATEUS_STORE_URL, or a page of the service if that is
// empty.
class RateUsManager : public engine::Tracked {
public:
    static inline Event<RateUsAnswer> OnAnswered;
    std::string URL;

    void Load();
    void Save() const;
    void UpdateBackendVars();  // applies the developers' settings; call it after Load
    void DeletePrefs();        // forgets the player's answer, so that the game asks again after an update

    // `isLeft`: the player gave up, or the game has fought for the player.
    void CountFight(bool won, bool isLeft = false);
    // True if the popup opens. It doesn't after a defeat, when the rating would be bad.
    bool ShowPopup();

private:
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void AskLater();

    int rateLaterCount = 5, rateLaterCounter = 0;  // how often the player may postpone the rating, and has postponed it
    std::int64_t timePeriodBetweenInSeconds = 60, rateUsTimer = 0;
    int fightCountPerSession = 2, fightCounterPerSession = 0;
    bool hasJustLost = false;
};
