#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/input/Input.h"
#include "engine/scene/Scenes.h"
#include "fight/ai/AITaggingController.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/FightEffectEvents.h"
#include "fight/events/FightSoundEvents.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/ModifierManager.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/events/EventManager.h"

using Notice = PanelGameNotificationEvents;

namespace {
constexpr float LastBlowSpeed = 0.25f, LastBlowSeconds = 1.6f, LastBlowStop = 0.08f;  // the last by the fight's time
constexpr float FallSpeed = 0.4f, FallSlowSeconds = 1.2f, FallSeconds = 1.5f;         // the last by the fight's time
}  // namespace

// --- A robot out of health. It falls when its next state is due: then the rules say what it does instead.

bool AnimationController::CheckIfHealthIsZeroInSetState(CharacterState& newProbableState) {
    if (m_HealthManager->m_CurrentHealth > 0 || newProbableState == CharacterState::RipOffReaction) return true;
    if (IsUserRobot()) return DecideUserAtZero(newProbableState);
    return newProbableState == CharacterState::GetUp ? DecideOpponentGetUp(newProbableState)
                                                     : DecideOpponentAtZero(newProbableState);
}

bool AnimationController::DecideOpponentGetUp(CharacterState& s) {
    if (!Fight::Current().teams.CanSwap(false)) {
        ResetAbilitiesOnFightEnd();
        Notice::OnUpdateMoveEvent(1, Localize("special_finish_text"), 2);
        s = CharacterState::Corpse;
        LoseFight();
        return true;
    }
    if (ZELTTagManager::IsThisSpecial(opponentAnimController->state) && !IsInSpecialMoveReaction()) return true;
    s = CharacterState::GetOutBack;
    TagOutBeatenOpponent(s);
    return true;
}

bool AnimationController::DecideOpponentAtZero(CharacterState& s) {
    if (!Fight::Current().teams.CanSwap(false)) {
        if (state == CharacterState::FallDown || state == CharacterState::WeakStance) return true;
        ResetAbilitiesOnFightEnd();
        s = CharacterState::WeakStance;
        PanelGamePlayerEvents::OnEnableHudEvent(false, false);
        PanelGameControlsEvents::OnControlEnableEvent(false);
        if (auto* input = opponentAnimController->Get<UserInputController>()) input->ClearInputBuffer();
        PanelGameZeltQTEEvents::OnStartRipOffQteEvent();
        return true;
    }
    bool isBusy = ZELTTagManager::IsThisReaction(s) || ZELTTagManager::IsThisSpecial(opponentAnimController->state);
    if (isBusy && !m_isInStunAnim) return true;
    s = CharacterState::GetOut;
    TagOutBeatenOpponent(s);
    return true;
}

void AnimationController::TagOutBeatenOpponent(CharacterState exit) {
    ZELTTagManager& teams = Fight::Current().teams;
    teams.OpponentTagTeam()->GetActiveTagPlayer()->HealthMgr()->ResetHealthToZero();
    // Of two that fall at once the player's robot stays up: its last one fights on against whoever comes in.
    if (teams.AreAllDead(eRobotType::USER_ROBOT)) opponentAnimController->m_HealthManager->m_CurrentHealth = 1;
    AITaggingController& tagging = AITaggingController::Instance();
    if (Ptr<TagData> next = tagging.GetNextPlayerToTagIn()) tagging.PerformTagInTagOut(next, exit);
    else teams.SwapRobot(m_ePlayerType, teams.GetNextOpponentIndex(), exit);
}

bool AnimationController::DecideUserAtZero(CharacterState& s) {
    ZELTTagManager& teams = Fight::Current().teams;
    if (opponentAnimController->m_HealthManager->m_CurrentHealth <= 0) {  // both at once: the player's stays up
        m_HealthManager->m_CurrentHealth = 1;
        return false;
    }
    if (teams.CanSwap(true)) {
        if (ZELTTagManager::IsThisReaction(s)) return true;
        s = s == CharacterState::GetUp ? CharacterState::GetOutBack : CharacterState::GetOut;
        m_HealthManager->ResetHealthToZero();
        teams.SwapRobot(eRobotType::USER_ROBOT, teams.GetNextPlayerIndex(), s);
        PanelGamePlayerEvents::OnTagCharacterEvent3v3(true, teams.GetActivePlayerIndex(), teams.GetPrevPlayerIndex());
        return true;
    }
    ResetAbilitiesOnFightEnd();
    if (s == CharacterState::GetUp) {
        Notice::OnUpdateMoveEvent(2, Localize("special_finish_text"), 2);
        s = CharacterState::Corpse;
    } else {
        if (observer && observer->RipCondition()) return false;
        s = CharacterState::FallDown;
    }
    LoseFight();
    return true;
}

// The blow that decides a fight has a moment of its own, whoever lands it and however the beaten one goes down.
void AnimationController::ShowIfBeaten() {
    if (!IsEnabled()) return;                                    // by other rules it is not over
    bool isDecided = opponentAnimController->IsCharacterDead();  // when both fall at once
    if (!IsCharacterDead()) isBeatenShown = false;
    else if (!isDecided && !Fight::Current().teams.CanSwap(IsUserRobot()) && !std::exchange(isBeatenShown, true))
        ShowLastBlow();
}
void AnimationController::ShowLastBlow() {
    auto* events = Get<AnimationEvents>();
    if (!events) return;
    StopInBlow(LastBlowStop);
    PanelGameControlsEvents::OnControlEnableEvent(false);
    if (!IsUserRobot()) PanelGamePlayerEvents::OnEnableHudEvent(false, false);
    events->SlowMotionFor(LastBlowSpeed, LastBlowSeconds);
    FightEffectEvents::OnLastBlow(this, LastBlowSeconds);
}

// The player's last robot does not come back to its guard first.
bool AnimationController::GoesDownNow() const {
    bool isHit = IsInAttackReaction() || IsInBlockReaction();
    return IsUserRobot() && isHit && !IsDown() && IsCharacterDead() && mechanimanimState->secondsPlayed > 0.08f &&
           !Fight::Current().teams.CanSwap(true);
}

// The beaten robot is seen to fall, slowly, before the other one celebrates.
void AnimationController::LoseFight() {
    m_HealthManager->UpdateHealthInstantly();
    QTEventManager::Instance().StopSpTapping(true);
    GameStateMachine::SetState(ZELTGameState::Win_Animation);
    gameOver = opponentAnimController->gameOver = true;
    bIsReadyToAct = opponentAnimController->bIsReadyToAct = false;
    bool isLying = IsDown() || IsInSpecialMoveReaction();
    if (auto* events = Get<AnimationEvents>(); events && !isLying) events->SlowMotionFor(FallSpeed, FallSlowSeconds);
    CallLater("ShowWinner", isLying ? 1 : FallSeconds, [this] { setWinOrTitelVictoryFromCHeckZeroHealth(); });
}

void AnimationController::CheckIfHealthIsZeroInSetState_HealthBleed() {
    if (!IsEnabled()) return;  // by other rules nobody falls at zero
    if (!IsInIdle() && !IsInMovement() && !IsInBlock()) return;
    if (opponentAnimController) opponentAnimController->SetState(CharacterState::Stance, 0.1f);
    CharacterState next = CharacterState::FallDown;
    if (CheckIfHealthIsZeroInSetState(next)) SetState(next, 0.1f);
}

void AnimationController::ResetAbilitiesOnFightEnd() {
    m_CharacterDetailsRef->CancelAllAbilitiesOnTagOut();
    if (opponentAnimController) opponentAnimController->m_CharacterDetailsRef->CancelAllAbilitiesOnTagOut();
}

void AnimationController::ResetForRound() {
    gameOver = isBeatenShown = hasTaunted = false;
    comboCounter = 0;
    NoOfSucessfullHit = 0;
    PerfectKO = FlawLessVictory = true;
    FighterCommentary::ResetForRound();
}

// --- Victory

void AnimationController::Celebrate(bool setsFightState) {
    bool isTitle = Fight::Current().setup.IsTitleFight() && Fight::Current().IsDecidedBy(m_ePlayerType);
    if (setsFightState)
        GameStateMachine::SetState(isTitle ? ZELTGameState::Tier_Victory_Scene : ZELTGameState::Win_Animation);
    SetState(isTitle ? CharacterState::TitleVictory : CharacterState::Win, 0);
    if (m_objSpecialCamera)
        m_objSpecialCamera->SetSPCamState(isTitle ? eSpCameraState::TitleVictory : eSpCameraState::Win,
                                          Localize(isTitle ? "k_INGAME_CHAMPION" : "k_INGAME_WINNER",
                                                   ToUpper(m_CharacterDetailsRef->GetNameDisplay())));
}

void AnimationController::setWinOrTitelVictoryFromCHeckZeroHealth() {
    if (auto* props = ModifierManager::Instance()) props->DisableAllModifiers();
    Notice::OnUpdateResetEvent();
    AnimationController& winner = *opponentAnimController;
    winner.Celebrate(true);
    LoadnPlayRobotWinVO(winner.RobotName(), winner.IsUserRobot());
    FightSoundEvents::OnMatchEndCommentary(&winner, 0.5f);
}

void AnimationController::WinAfterClip() {
    Celebrate(true);
    EnableRootMotionComputer();
    LoadnPlayRobotWinVO(RobotName(), IsUserRobot());
    FightSoundEvents::OnRipOffAudio(false, 0.5f);
}

void AnimationController::LoadnPlayRobotWinVO(const std::string&, bool) {
    FightSoundEvents::OnStopMusic(eMusicLayers::ArenaLoop);
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaTransition);
}

// --- The rip-off: a beaten robot loses a part

void AnimationController::PerformRipOffOnQTESuccess(bool resetCameraSetting) {
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    if (resetCameraSetting) SetGameCameraSettingsToBeforeRipOffQTE();
    PanelGameControlsEvents::OnControlEnableEvent(false);
    PlaceAtMark(CharacterState::RipOff);
    AdjustRobotPosForRipOff(RobotName());
    glm::vec3 place = transform().Position() + transform().Forward() * RoomFor(CharacterState::RipOff);
    place.y = opponent->transform.Position().y;
    opponent->transform.SetPosition(place);

    SetState(CharacterState::RipOff, 0.1f);
    opponentAnimController->SetState(CharacterState::RipOffReaction, 0.1f);
    if (m_objSpecialCamera) m_objSpecialCamera->SetSPCamState(eSpCameraState::RipOff, MoveName(CharacterState::RipOff));
    DisableBothRobotColliders();
    FightSoundEvents::OnRipOffAudio(true, 0.5f);
}

// Three robots turn round for it.
void AnimationController::AdjustRobotPosForRipOff(const std::string& robotName) {
    std::string name = ToLower(robotName);
    bool isTurned = IsUserRobot() ? name == "zader" || name == "ruzude" : name == "darizade";
    if (isTurned) transform().SetRotation(opponentAnimController->myRot);
}

void AnimationController::SetGameCameraSettingsToBeforeRipOffQTE() {
    if (!m_objGameCamera) return;
    GameCamera& camera = *m_objGameCamera;
    camera.Theta_Deg = AzimuthAngleBeforeRipOffQTE;
    camera.Phi_Deg = InclinationAngleBeforeRipOffQTE;
    camera.bIsSpecificRadius = bIsSpecificRadiusBeforeRipOffQTE;
    camera.m_fSpecificRadius = GameCamSpecificRadiusBeforeRipOffQTE;
    camera.yOffset = LookAtHeightBeforeRipOffQTE;
    ResetCamera();
}
void AnimationController::ResetCamera() {
    if (!m_objGameCamera) return;
    m_objGameCamera->Init();
    m_objGameCamera->Snap();
}

void AnimationController::PerformWinOnRipOffQTEFail() {
    SetGameCameraSettingsToBeforeRipOffQTE();
    if (m_objSpecialCamera) m_objSpecialCamera->SetSPCamState(eSpCameraState::None_);
    GameStateMachine::SetState(Fight::Current().setup.IsTitleFight() ? ZELTGameState::Tier_Victory_Scene
                                                                     : ZELTGameState::Win_Animation);
    SetState(CharacterState::Stance, 0);
    opponentAnimController->SetState(CharacterState::FallDown, 0.1f);
    gameOver = true;
    bIsReadyToAct = opponentAnimController->bIsReadyToAct = false;
    CallLater("DelayedWinAnimation", 2, [this] { DelayedWinAnimation(); });
    PlayCommentry(eCommentryTriggerConditions::RipoffFail);
}
void AnimationController::DelayedWinAnimation() {
    Celebrate(false);
    LoadnPlayRobotWinVO(RobotName(), IsUserRobot());
}

// --- Intro and start

namespace {
bool IsSkipAsked() { return Input::WasAnyPressed() || Input::WasReleased(Key::Escape); }
}  // namespace

bool AnimationController::HasDoneIntro() const {
    const AnimationInfo* intro = Info(CharacterState::Intro);
    return !intro || !myMoveSet->IsAnimationPlaying(intro->animName);
}

bool AnimationController::CheckForSkipIntro() {
    if (HasDoneIntro() || state != CharacterState::Intro || GuidedFight::IsFirst() || !IsSkipAsked()) return false;
    SetState(CharacterState::Stance, 0);
    return true;
}

void AnimationController::InvokeStateFight() {
    CallLater("SetStateFight", 0.6f, [this] { SetStateFight(); });
}
// Unless the fight has been decided meanwhile.
void AnimationController::SetStateFight() {
    if (GameStateMachine::State == ZELTGameState::GetIn_GetOut)
        GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
}

void AnimationController::checkAbilityStart() {
    CharacterDetails& robot = *m_CharacterDetailsRef;
    robot.CheckForAbilityTriggers(playerNum, eAbilityTriggerType::PASSIVE, false);
    robot.CheckForAbilityTriggers(playerNum, eAbilityTriggerType::START_MATCH, false);
    if (robot.m_CurrentHealthFactor <= GameVariables::Instance().AbilityVariables.ABILITY_START_LOWHEALTH_THRESHOLD)
        robot.CheckForAbilityTriggers(playerNum, eAbilityTriggerType::START_MATCH_LOWHEALTH, false);
    abilityTimeInterval = robot.getHasTimeIntervalAbility();
    powerAbilityTimeInterval = robot.getHasTimeIntervalPowerAbility();
    abilityTimeIntervalTracker = powerAbilityTimeIntervalTracker = 0;
}
