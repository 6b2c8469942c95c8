#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/body/RobotTearing.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameRoundTextEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/InitBaseGame.h"
#include "fight/match/ZELTLevelManager.h"
#include "fight/tag/ZELTTagManager.h"
#include "online/backend/QV_SignedIn.h"
#include "platform/internet/Online.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/TutorialEvents.h"

namespace {
void SwitchScreen(UIManagerEvents::GameState state) { UIManagerEvents::OnGameUITransitionEvent(state); }
}  // namespace

void ZELTLevelManager::OnRoundBegins(int) {
    PanelNotificationTextEvents::FlushPendingNotifications();
    Fight::Current().teams.InitGameplayStats(Fight::Current().setup);
    FightSoundEvents::OnPlayAudio(eAudioSource::AMBIENT, "Arena_Ambient", true, 0);
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, "Arena_Crowd", true, 0);
    RestartRoutine("DelayedRoundBegins", DelayedRoundBegins());
}

Routine ZELTLevelManager::DelayedRoundBegins() {
    SwitchScreen(UIManagerEvents::GameState::FIGHT);
    PanelGameControlsEvents::OnControlEnableEvent(false);
    PanelGamePlayerEvents::OnEnableHudEvent(false, false);
    // Waits until the player has closed a popup that opened while the fight was loading.
    auto isReading = [] { return PopupManager::Instance && PopupManager::Instance->PopupActive(); };
    while (!m_isGameLoaded || isReading()) co_await EndOfFrame();
    co_await Seconds(0.2f);
    const bool isCutOff = GameSwitches::Now().m_checkInternetInGame && QV_SignedIn::IsInitialized() && !Online();
    // Without a connection, the fight begins with a pause. It only opens later, because now the pause screen would be
    // below the loading screen.
    if (isCutOff) FollowPlayer(false);
    InitBaseGame::Instance()->StartGame();
}

void ZELTLevelManager::OnRoundEnds(AnimationController* winner, AnimationController*, float animDuration) {
    if (Fight::Current().IsGoingOn())
        StartRoutine("DelayedRoundEndForNetworkCheck", DelayedRoundEndForNetworkCheck(winner, animDuration));
}

Routine ZELTLevelManager::DelayedRoundEndForNetworkCheck(Ref<AnimationController> winner, float animDuration) {
    if (NeedsNetworkAtEnd()) {
        FightSoundEvents::OnPauseAudio(true);
        while (!Online()) {
            if (!networkErrorPopup) ShowOfflinePopup();
            co_await NextFrame();
        }
        FightSoundEvents::OnPauseAudio(false);
    }
    Fight& fight = Fight::Current();
    fight.stage = Fight::Stage::Decided;
    fight.hasPlayerWon = winner && winner->playerNum == 1;
    m_winner = winner;
    StartRoutine("DelayedRoundEnds", DelayedRoundEnds(animDuration + 0.25f));
    if (TutorialEvents::Active() && TutorialEvents::Tutorial() == eTutorial::GAMEPLAY_1)
        m_winner->blows.FlawLessVictory = m_winner->blows.PerfectKO = false;
}

// Whether the fight's result has to wait until the player is online. The developers can switch that on, but it never
// concerns players in the first season of the story.
bool ZELTLevelManager::NeedsNetworkAtEnd() {
    return GameSwitches::Now().m_checkInternetOnFightEnd && Fight::Current().setup.seasonIndex > 0;
}

void ZELTLevelManager::ShowOfflinePopup() {
    networkErrorPopup = PopupManager::Ask("PanelPopupOk", "Offline",
                                          {.title = Localize("k_POP_NETWORK_HEADER"),
                                           .body = Localize("k_POP_NETWORK_INACTIVE"),
                                           .center = Localize("k_BUTTON_RETRY"),
                                           .blockBackKey = true},
                                          PopupCallback(this, &ZELTLevelManager::OnPopupNetworkError));
}
void ZELTLevelManager::OnPopupNetworkError(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    if (tag == "Offline" && button == PopupButtonClick::CenterButtonClick && Online())
        PopupManager::Instance->DeactivatePopup(popup);
}

// Ends the fight before the celebration is over, so that the fight counts even if the player quits meanwhile.
Routine ZELTLevelManager::DelayedRoundEnds(float time) {
    SwitchScreen(UIManagerEvents::GameState::ENDGAME);
    ResumePollingNotifications();
    Fight::Current().End(Fight::Current().hasPlayerWon);
    co_await Seconds(time);
    while (!Fight::Current().isSettled) co_await NextFrame();
    ShowResultText();
}

void ZELTLevelManager::ShowResultText() {
    if (networkErrorPopup) PopupManager::Instance->DeactivatePopup(networkErrorPopup.Get());
    if (!PanelGameRoundTextEvents::OnRoundResultDisplayEvent.HasHandlers()) return DisplayResults();
    PanelGameRoundTextEvents::OnRoundResultDisplayEvent(Fight::Current().hasPlayerWon,
                                                        Callback<>(this, &ZELTLevelManager::DisplayResults));
    Fight::Current().commentary.TriggerFlowLessVictoryVO = m_winner->blows.FlawLessVictory;
    Fight::Current().commentary.TriggerPerfectKoVO = m_winner->blows.PerfectKO;
    FightSoundEvents::OnPlayAudio(eAudioSource::CROWD, Fight::Current().hasPlayerWon ? "crowd_win" : "crowd_lose",
                                  false, Fight::Current().hasPlayerWon ? 0 : 2);
}

void ZELTLevelManager::DisplayResults() {
    RobotTearing::ClearAway();
    SwitchScreen(UIManagerEvents::GameState::RESULTS);
}
