#include "app/GameManager.h"
#include "config/Localization.h"
#include "fight/match/FightSetup.h"
#include "fight/match/ZELTLevelManager.h"
#include "progression/events/EventManager.h"
#include "progression/events/ScoreSubmission.h"
#include "save/PlayerProgressionData.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelConnectingEvents.h"

// A won fight of a live event goes to the service. Where the switch says so it counts only once it is safe there:
// until then nothing is paid, and the player may try again or leave it.

using Response = ScoreSubmission::eScoreResponse;

Routine ZELTLevelManager::SubmitEventResult() {
    GameManager& game = *GameManager::Instance;
    ScoreSubmission* submission = game.EventManager().SubmitFight(game.m_PvEEvent, game.IsCompletionRewardCallback);
    if (!submission || !game.IsCompletionRewardCallback) co_return;
    while (!m_fightSkipped) {
        PanelConnectingEvents::OnDisplayConnectEvent(Localize("k_CONNECT_STATS"));
        while (submission->Response() == Response::None) co_await NextFrame();
        PanelConnectingEvents::OnHideConnectEvent();
        if (submission->Response() == Response::Success) co_return;
        AskForRetry(submission->Status() == ScoreSubmission::eScoreStatus::Leaderboard);
        while (PopupManager::Instance->PopupActive()) co_await NextFrame();
        if (!m_fightSkipped) submission->Retry();
    }
}

void ZELTLevelManager::AskForRetry(bool isBoard) {
    std::string key = isBoard ? "k_LB_FETCHING_ERR_" : "k_SCORE_SUBMISSION_ERR_";
    bool mayRetry = bRetryPopupCount++ < GameManager::Instance->WaitForScoreResponseRetryCount;
    PopupTexts question{.title = Localize(key + "HEADING"),
                        .body = Localize(key + (mayRetry ? "MSG" : "MSG_SKIP")),
                        .closeButton = true};
    (mayRetry ? question.right : question.center) = Localize("k_BUTTON_SKIP");
    if (mayRetry) question.left = Localize("k_BUTTON_RETRY");
    PopupManager::Ask(mayRetry ? "PanelPopupYesNo" : "PanelPopupOk", mayRetry ? "ScoreRetry" : "ScoreRetrySkip",
                      question, {this, [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                                     m_fightSkipped = button != PopupButtonClick::LeftButtonClick;
                                     if (button != PopupButtonClick::CloseButtonClick) popup->ClosePopup(true);
                                 }});
}

// The fight has never been: its robots are as they were, and so is the map.
void ZELTLevelManager::LeaveSkippedFight() {
    if (PlayerProgressionData* progress = PlayerProgressionData::Instance)
        progress->m_unFinishedFightData->ResetSquad();
    GameManager::Instance->AttemptChangeState(eGameState::MENU);
}
