#include "hub/RateUsManager.h"

#include "config/GameSwitches.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Text.h"
#include "engine/render/Window.h"
#include "engine/resources/Settings.h"
#include "hub/ServicePage.h"
#include "player/TutorialProgressionData.h"
#include "ui/PopupManager.h"
#include "ui/events/TutorialEvents.h"

namespace {

constexpr const char *saveKeyHasRated = "HasRated", *saveKeyNoThanks = "HasRateNoThanks",
                     *saveKeyRateLaterCounter = "RateLaterCounter", *saveKeyRateUsTimer = "RateUsTimer",
                     *lifeTimeFightCount = "lifeTimeFightCount";

}  // namespace

void RateUsManager::Load() {
    const RateUsConfig& config = GameVariables::Instance().m_RateUsConfig;
    rateLaterCount = config.RateUsLaterCount;
    timePeriodBetweenInSeconds = config.TimePeriodForNextShowInSeconds;
    fightCountPerSession = config.FightCountPerSessionForShow;
    rateLaterCounter = Settings::GetInt(saveKeyRateLaterCounter);
    rateUsTimer = ParseLong(Settings::GetText(saveKeyRateUsTimer), 0);
    fightCounterPerSession = Settings::GetInt(lifeTimeFightCount);
}

void RateUsManager::Save() const {
    Settings::SetText(saveKeyRateUsTimer, std::to_string(rateUsTimer));
    Settings::SetInt(lifeTimeFightCount, fightCounterPerSession);
}

void RateUsManager::UpdateBackendVars() {
    const GameSwitches& switches = GameSwitches::Now();
    auto take = [](auto& configured, auto set) {  // a negative value means that nothing is set
        if (set >= 0) configured = set;
    };
    take(timePeriodBetweenInSeconds, switches.m_RateUsSeconds);
    take(rateLaterCount, switches.m_RateUsTimes);
    take(fightCountPerSession, switches.m_RateUsFights);
    URL = switches.m_RateUsUrl;
}

void RateUsManager::DeletePrefs() {
    for (const char* key : {lifeTimeFightCount, saveKeyHasRated, saveKeyNoThanks}) Settings::Delete(key);
}

void RateUsManager::CountFight(bool won, bool isLeft) {
    hasJustLost = !won;
    if (!isLeft && TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1)) ++fightCounterPerSession;
}

bool RateUsManager::ShowPopup() {
    // A longer pause than possible was begun while the clock was ahead, and is ignored.
    const std::int64_t rest = rateUsTimer - GameClock::Seconds();
    if (hasJustLost || !TutorialProgressionData::HasLearnt(eTutorial::UPGRADE_1) ||
        (rest > 0 && rest <= timePeriodBetweenInSeconds) || fightCounterPerSession < fightCountPerSession ||
        Settings::Has(saveKeyHasRated) || Settings::Has(saveKeyNoThanks))
        return false;
    bool last = rateLaterCounter >= rateLaterCount;
    return PopupManager::Ask("PanelPopupRateUs", "YESNO",
                             {.title = Localize("k_BUTTON_RATE"),
                              .body = Localize("k_RATEUS_DESC"),
                              .left = Localize(last ? "k_BUTTON_NO_THANKS" : "k_BUTTON_MAYBE"),
                              .right = Localize("k_BUTTON_RATE")},
                             {this, &RateUsManager::OnPopupButtonPressed}) != nullptr;
}

void RateUsManager::OnPopupButtonPressed(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button == PopupButtonClick::RightButtonClick) {
        Settings::SetInt(saveKeyHasRated, 1);
        OnAnswered(RateUsAnswer::RateUs);
        if (URL.empty()) ServicePage::Open("rate", {});
        else engine::Window::OpenAddress(URL);
    } else if (button == PopupButtonClick::LeftButtonClick && rateLaterCounter >= rateLaterCount) {
        Settings::SetInt(saveKeyNoThanks, 1);
        OnAnswered(RateUsAnswer::NoThanks);
    } else {
        AskLater();  // also if the player only closes the popup
    }
    PopupManager::Close(popup);
}

void RateUsManager::AskLater() {
    rateUsTimer = GameClock::Seconds() + timePeriodBetweenInSeconds;
    Settings::SetInt(saveKeyRateLaterCounter, ++rateLaterCounter);
    OnAnswered(RateUsAnswer::MayBeLater);
}
