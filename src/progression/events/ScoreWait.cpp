#include "progression/events/ScoreWait.h"

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/base/Color.h"
#include "engine/scene/Time.h"
#include "platform/internet/Online.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "progression/events/ScoreSubmission.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

using Response = ScoreSubmission::eScoreResponse;

void ScoreWait::For(Ptr<ScoreSubmission> submission, Done done) {
    auto* wait = SceneObject::New("ScoreWait")->Add<ScoreWait>();
    wait->StartRoutine(wait->Wait(std::move(submission), std::move(done)));
}

void ScoreWait::BeforePrize(const Ptr<EventData>& event, Done done) {
    if (!event || event->mode != eGameMode::PVE_EVENT || event->IsCoopEventInEvents() ||
        !GameSwitches::Now().IsCompletionRewardCallback)
        return done(true);
    PanelConnectingEvents::ShowWaiting();
    For(EventManager::Instance->SubmitPoints(event, 0, nullptr), std::move(done));
}

// The service has the points. Only the event's record is missing, which goes with the next save.
static bool IsCounted(const ScoreSubmission& submission) {
    return submission.Status() == ScoreSubmission::eScoreStatus::Save && submission.IsTaken();
}

Routine ScoreWait::Wait(Ptr<ScoreSubmission> submission, Done done) {
    constexpr double SilentSeconds = 2;  // no message before that, because most answers arrive sooner
    for (double since = Time::Unscaled(); Time::Unscaled() - since < SilentSeconds; co_await NextFrame())
        if (submission->Response() != Response::None) break;
    while (!isSkipped_) {
        PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_STATS"));
        while (submission->Response() == Response::None) co_await NextFrame();
        PanelConnectingEvents::OnHideConnectEvent();
        if (submission->Response() == Response::Success || IsCounted(*submission)) break;
        AskForRetry(*submission);
        while (!isSkipped_ && PopupManager::Instance->PopupActive()) co_await NextFrame();
        if (!isSkipped_) submission->Retry();
    }
    done(!isSkipped_ || submission->IsTaken());
    Destroy(&Object());
}

// Points for an alliance's season are kept, and sent before the next fight for it. Any other win would be lost, so the
// player may try until the service has it.
void ScoreWait::AskForRetry(const ScoreSubmission& submission) {
    const bool isBoard = submission.Status() == ScoreSubmission::eScoreStatus::Leaderboard && submission.IsTaken(),
               isKept = submission.Event()->mode == eGameMode::ALLIANCE_SEASONS,
               isRepeated = retries_++ >= GameSwitches::Now().WaitForScoreResponseRetryCount,
               mayRetry = !isRepeated || !isKept;
    std::string key = isBoard ? "k_LB_FETCHING_ERR_" : "k_SCORE_SUBMISSION_ERR_";
    PopupTexts question{.title = Localize(key + "HEADING"),
                        .body = Localize(key + (!isRepeated ? "MSG"
                                                : isKept    ? "MSG_LATER"
                                                            : "MSG_SKIP")),
                        .closeButton = true,
                        .isDangerous = !isKept};
    (mayRetry ? question.right : question.center) = Localize("k_BUTTON_SKIP");
    if (mayRetry) question.left = Localize("k_BUTTON_RETRY");
    auto answered = [this, isKept](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        const bool isRetry = button == PopupButtonClick::LeftButtonClick;
        if (isRetry && !isKept && !Online())
            return PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), 3);
        isSkipped_ = !isRetry;
        if (button != PopupButtonClick::CloseButtonClick) PopupManager::Instance->DeactivatePopup(popup);
    };
    PopupManager::Ask(mayRetry ? "PanelPopupYesNo" : "PanelPopupOk", mayRetry ? "ScoreRetry" : "ScoreRetrySkip",
                      question, {this, answered});
}
