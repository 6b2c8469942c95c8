#include "fight/fighter/Ending.h"

#include "config/Localization.h"
#include "fight/ai/AITaggingController.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/events/PanelGameZeltQTEEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/UserInputController.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

using Notice = PanelGameNotificationEvents;

namespace {
// Slow motion after the last hit: speed, length in real seconds, and the game seconds for which both robots stop.
constexpr float LastBlowSpeed = 0.25f, LastBlowSeconds = 1.6f, LastBlowStop = 0.08f;
// Seconds of game time after the last hit until the beaten robot can be torn apart.
constexpr float RipOffDelay = 0.35f;
constexpr float LyingSeconds = 1.1f;  // seconds until a beaten robot that has a team mate leaves
// Slow motion while the loser falls: speed, and length in real seconds; game seconds until the winner celebrates.
constexpr float FallSpeed = 0.4f, FallSlowSeconds = 1.2f, FallSeconds = 1.5f;

// Ends the robot's special move. The victim's clip may end a frame earlier, and what follows would interrupt the move.
void EndSpecialMoveOf(AnimationController& robot) {
    if (robot.IsInSpecialMoveSuccess()) robot.specials.EndSpecialMove();
}
}  // namespace

bool Ending::IsDue() const { return Fight::Current().rules.FallsAtZero() && me.IsCharacterDead(); }

bool Ending::CheckIfHealthIsZeroInSetState(CharacterState& newProbableState) {
    if (!IsDue() || newProbableState == CharacterState::RipOffReaction) return true;
    if (me.IsUserRobot()) return DecideUserAtZero(newProbableState);
    return newProbableState == CharacterState::GetUp ? DecideOpponentGetUp(newProbableState)
                                                     : DecideOpponentAtZero(newProbableState);
}

bool Ending::DecideOpponentGetUp(CharacterState& s) {
    if (!Fight::Current().teams.CanSwap(false)) {
        ResetAbilitiesOnFightEnd();
        s = CharacterState::Corpse;
        LoseFight();
        return true;
    }
    if (ZELTTagManager::IsThisSpecial(Other()->state) && !me.IsInSpecialMoveReaction()) return true;
    s = CharacterState::GetOutBack;
    TagOutBeatenOpponent(s);
    return true;
}

bool Ending::DecideOpponentAtZero(CharacterState& s) {
    if (!Fight::Current().teams.CanSwap(false)) {
        if (me.state == CharacterState::FallDown || me.state == CharacterState::WeakStance) return true;
        ResetAbilitiesOnFightEnd();
        s = CharacterState::WeakStance;
        PanelGamePlayerEvents::OnEnableHudEvent(false, false);
        PanelGameControlsEvents::OnControlEnableEvent(false);
        if (auto* input = Other()->Get<UserInputController>()) input->ClearInputBuffer();
        me.CallLater("RipOff", RipOffDelay, [] { PanelGameZeltQTEEvents::OnStartRipOffQteEvent(); });
        return true;
    }
    bool isBusy = ZELTTagManager::IsThisReaction(s) || ZELTTagManager::IsThisSpecial(Other()->state);
    if (!isBusy || me.m_isInStunAnim) s = FallBeforeLeaving();
    return true;
}

// A beaten robot with a team mate lies on the floor for a moment before the team mate comes in.
CharacterState Ending::FallBeforeLeaving() {
    me.CallLater("LeaveBeaten", LyingSeconds, [this] { LeaveBeaten(); });
    return CharacterState::FallDown;
}
void Ending::LeaveBeaten() {
    bool isOtherBusy =
        GameStateMachine::State == ZELTGameState::GetIn_GetOut || ZELTTagManager::IsThisSpecial(Other()->state);
    if (isOtherBusy) FallBeforeLeaving();
    else if (!me.gameOver) me.SetState(CharacterState::GetUp, 0);
}

void Ending::TagOutBeatenOpponent(CharacterState exit) {
    ZELTTagManager& teams = Fight::Current().teams;
    teams.OpponentTagTeam()->GetActiveTagPlayer()->HealthMgr()->ResetHealthToZero();
    // If the player's last robot has fallen as well, that robot survives with one point of health.
    if (teams.AreAllDead(eRobotType::USER_ROBOT)) Other()->m_HealthManager->m_CurrentHealth = 1;
    AITaggingController& tagging = AITaggingController::Instance();
    if (Ptr<TagData> next = tagging.GetNextPlayerToTagIn()) return tagging.PerformTagInTagOut(next, exit);
    teams.SwapRobot(me.PlayerType(), teams.GetNextOpponentIndex(), exit);
    PanelGamePlayerEvents::OnTagCharacterEvent3v3(false, teams.GetActiveOpponentIndex(), teams.GetPrevOpponentIndex());
}

bool Ending::DecideUserAtZero(CharacterState& s) {
    ZELTTagManager& teams = Fight::Current().teams;
    if (Other()->m_HealthManager->m_CurrentHealth <= 0) {
        me.m_HealthManager->m_CurrentHealth = 1;
        return false;
    }
    if (teams.CanSwap(true)) {
        if (ZELTTagManager::IsThisReaction(s)) return true;
        if (s != CharacterState::GetUp) {
            s = FallBeforeLeaving();
            return true;
        }
        s = CharacterState::GetOutBack;
        me.m_HealthManager->ResetHealthToZero();
        teams.SwapRobot(eRobotType::USER_ROBOT, teams.GetNextPlayerIndex(), s);
        PanelGamePlayerEvents::OnTagCharacterEvent3v3(true, teams.GetActivePlayerIndex(), teams.GetPrevPlayerIndex());
        return true;
    }
    ResetAbilitiesOnFightEnd();
    if (s == CharacterState::GetUp) {
        s = CharacterState::Corpse;
    } else {
        if (me.observer && me.observer->RipCondition()) return false;
        s = CharacterState::FallDown;
    }
    LoseFight();
    return true;
}

// Slow motion for the hit that decides the fight or the round.
void Ending::ShowIfBeaten() {
    if (!Fight::Current().rules.FallsAtZero()) return;
    bool isDecided = Other()->IsCharacterDead();
    if (!me.IsCharacterDead()) isBeatenShown = false;
    else if (!isDecided && !Fight::Current().teams.CanSwap(me.IsUserRobot()) && !std::exchange(isBeatenShown, true))
        ShowLastBlow();
}
CharacterState Ending::BeatenBy() const {
    return me.IsInSpecialMoveReaction() ? States::SpecialBefore(me.state) : Other()->state;
}
void Ending::ShowLastBlow() {
    auto* events = me.Get<AnimationEvents>();
    if (!events) return;
    me.blows.StopInBlow(LastBlowStop);
    PanelGameControlsEvents::OnControlEnableEvent(false);
    PanelGamePlayerEvents::OnEnableHudEvent(false, false);
    events->SlowMotionFor(LastBlowSpeed, LastBlowSeconds);
    FightEffectEvents::OnLastBlow(&me, LastBlowSeconds);
}

// True if a beaten robot should stop reacting to the hit. It then falls, or, as the opponent's last robot, stands
// weakly.
bool Ending::GoesDownNow() const {
    bool isHit = me.IsInAttackReaction() || me.IsInBlockReaction();
    return isHit && !me.IsDown() && me.IsCharacterDead() && me.mechanimanimState->secondsPlayed > 0.08f;
}

void Ending::LoseFight() {
    me.m_HealthManager->UpdateHealthInstantly();
    QTEventManager::Instance().StopSpTapping(true);
    GameStateMachine::SetState(ZELTGameState::Win_Animation);
    me.gameOver = Other()->gameOver = true;
    me.bIsReadyToAct = Other()->bIsReadyToAct = false;
    bool isLying = me.IsDown() || me.IsInSpecialMoveReaction();
    if (auto* events = me.Get<AnimationEvents>(); events && !isLying) events->SlowMotionFor(FallSpeed, FallSlowSeconds);
    me.CallLater("ShowWinner", isLying ? 1 : FallSeconds, [this] { setWinOrTitelVictoryFromCHeckZeroHealth(); });
}

void Ending::CheckIfHealthIsZeroInSetState_HealthBleed() {
    if (!Fight::Current().rules.FallsAtZero()) return;
    if (!me.IsInIdle() && !me.IsInMovement() && !me.IsInBlock()) return;
    if (Other()) EndSpecialMoveOf(*Other()), Other()->SetState(CharacterState::Stance, 0.1f);
    CharacterState next = CharacterState::FallDown;
    if (CheckIfHealthIsZeroInSetState(next)) me.SetState(next, 0.1f);
}

bool Ending::isOneOfThePlayerHealthZero() const {
    return me.m_HealthManager->m_CurrentHealth <= 0 || Other()->m_HealthManager->m_CurrentHealth <= 0;
}

void Ending::ResetAbilitiesOnFightEnd() {
    me.m_ContenderRef->CancelAllAbilitiesOnTagOut();
    if (Other()) Other()->m_ContenderRef->CancelAllAbilitiesOnTagOut();
}

// If both robots are of the same kind, the text also says whose robot it is.
std::string Ending::WinnersName() const {
    const std::string name = ToUpper(me.m_CharacterDetailsRef->GetNameDisplay());
    const bool isAlike = Other() && Other()->m_CharacterDetailsRef->m_eNames == me.m_CharacterDetailsRef->m_eNames;
    return !isAlike ? name : Localize(me.IsUserRobot() ? "k_INGAME_YOURS" : "k_INGAME_OTHERS", name);
}

void Ending::Celebrate(bool setsFightState) {
    const FightSetup& setup = Fight::Current().setup;
    const bool isForBelt = Fight::Current().IsDecidedBy(me.PlayerType()) && setup.TakesBelt(me.PlayerType());
    const bool isTitle = isForBelt && setup.IsTitleFight(), hasBelt = isForBelt && setup.HasBelt();
    if (setsFightState)
        GameStateMachine::SetState(isTitle ? ZELTGameState::Tier_Victory_Scene : ZELTGameState::Win_Animation);
    me.SetState(hasBelt ? CharacterState::TitleVictory : CharacterState::Win, 0);
    if (me.MySPCam())
        me.MySPCam()->SetSPCamState(hasBelt ? eSpCameraState::TitleVictory : eSpCameraState::Win,
                                    Localize(isTitle ? "k_INGAME_CHAMPION" : "k_INGAME_WINNER", WinnersName()));
}

void Ending::setWinOrTitelVictoryFromCHeckZeroHealth() {
    OnLoserDown();
    Notice::OnUpdateResetEvent();
    AnimationController& winner = *Other();
    winner.ending.Celebrate(true);
    LoadnPlayRobotWinVO();
    FightSoundEvents::OnMatchEndCommentary(&winner, 0.5f);
}

void Ending::WinAfterClip() {
    Notice::OnUpdateResetEvent();
    Celebrate(true);
    me.EnableRootMotionComputer();
    LoadnPlayRobotWinVO();
    FightSoundEvents::OnRipOffAudio(false, 0.5f);
}

void Ending::LoadnPlayRobotWinVO() {
    FightSoundEvents::OnStopMusic(eMusicLayers::ArenaLoop);
    FightSoundEvents::OnPlayMusic(eMusicLayers::ArenaTransition);
}

void Ending::PerformRipOffOnQTESuccess(bool resetCameraSetting) {
    EndSpecialMoveOf(me);
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    if (resetCameraSetting) SetGameCameraSettingsToBeforeRipOffQTE();
    PanelGameControlsEvents::OnControlEnableEvent(false);
    me.footing.PlaceAtMark(CharacterState::RipOff);
    AdjustRobotPosForRipOff();
    glm::vec3 place = me.transform().Position() + me.transform().Forward() * me.footing.RoomFor(CharacterState::RipOff);
    place.y = Other()->transform().Position().y;
    Other()->transform().SetPosition(place);

    me.SetState(CharacterState::RipOff, 0.1f);
    Other()->SetState(CharacterState::RipOffReaction, 0.1f);
    me.specials.Film(eSpCameraState::RipOff, me.specials.MoveName(CharacterState::RipOff));
    me.footing.DisableBothRobotColliders();
    FightSoundEvents::OnRipOffAudio(true, 0.5f);
}

// Three robots are turned round when they tear off a part, each of them only on one side of the ring.
void Ending::AdjustRobotPosForRipOff() {
    std::string name = ToLower(me.robotConfiguration->Robot_Name);
    bool isTurned = me.IsUserRobot() ? name == "zader" || name == "ruzude" : name == "darizade";
    if (isTurned) me.transform().SetRotation(Other()->myRot);
}

void Ending::SetGameCameraSettingsToBeforeRipOffQTE() {
    if (!me.m_objGameCamera) return;
    GameCamera& camera = *me.m_objGameCamera;
    camera.Theta_Deg = AzimuthAngleBeforeRipOffQTE;
    camera.Phi_Deg = InclinationAngleBeforeRipOffQTE;
    camera.bIsSpecificRadius = bIsSpecificRadiusBeforeRipOffQTE;
    camera.m_fSpecificRadius = GameCamSpecificRadiusBeforeRipOffQTE;
    camera.yOffset = LookAtHeightBeforeRipOffQTE;
    me.footing.ResetCamera();
}

void Ending::PerformWinOnRipOffQTEFail() {
    SetGameCameraSettingsToBeforeRipOffQTE();
    if (me.MySPCam()) me.MySPCam()->SetSPCamState(eSpCameraState::None_);
    GameStateMachine::SetState(Fight::Current().setup.IsTitleFight() ? ZELTGameState::Tier_Victory_Scene
                                                                     : ZELTGameState::Win_Animation);
    me.SetState(CharacterState::Stance, 0);
    Other()->SetState(CharacterState::FallDown, 0.1f);
    me.gameOver = true;
    me.bIsReadyToAct = Other()->bIsReadyToAct = false;
    me.CallLater("DelayedWinAnimation", 2, [this] { DelayedWinAnimation(); });
    me.PlayCommentry(eCommentryTriggerConditions::RipoffFail);
}
void Ending::DelayedWinAnimation() {
    Celebrate(false);
    LoadnPlayRobotWinVO();
}
