#include "fight/fighter/Ending.h"

#include "config/GameVariables.h"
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
#include "fight/fighter/ModifierManager.h"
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
constexpr float LastBlowSpeed = 0.25f, LastBlowSeconds = 1.6f, LastBlowStop = 0.08f;  // the last by the fight's time
constexpr float TearsAfter = 0.35f;  // by the fight's time, in that slow motion: until a beaten robot can be torn apart
constexpr float LiesSeconds = 1.1f;  // until a beaten robot of a team is carried off
constexpr float FallSpeed = 0.4f, FallSlowSeconds = 1.2f, FallSeconds = 1.5f;  // the last by the fight's time

// Its victim may be done a frame sooner: what follows from that would leave it in the middle.
void EndSpecialMoveOf(AnimationController& robot) {
    if (robot.IsInSpecialMoveSuccess()) robot.specials.EndSpecialMove();
}
}  // namespace

// --- A robot out of health. It falls when its next state is due: then the rules say what it does instead.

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
        me.CallLater("RipOff", TearsAfter, [] { PanelGameZeltQTEEvents::OnStartRipOffQteEvent(); });
        return true;
    }
    bool isBusy = ZELTTagManager::IsThisReaction(s) || ZELTTagManager::IsThisSpecial(Other()->state);
    if (!isBusy || me.m_isInStunAnim) s = FallBeforeLeaving();
    return true;
}

// Who walked off at once would not look beaten. Once it has lain for a moment it would get up: a team mate comes in
// then.
CharacterState Ending::FallBeforeLeaving() {
    me.CallLater("LeaveBeaten", LiesSeconds, [this] { LeaveBeaten(); });
    return CharacterState::FallDown;
}
void Ending::LeaveBeaten() {
    bool isOtherBusy =  // changing places himself, or in a special move
        GameStateMachine::State == ZELTGameState::GetIn_GetOut || ZELTTagManager::IsThisSpecial(Other()->state);
    if (isOtherBusy) FallBeforeLeaving();
    else if (!me.gameOver) me.SetState(CharacterState::GetUp, 0);
}

void Ending::TagOutBeatenOpponent(CharacterState exit) {
    ZELTTagManager& teams = Fight::Current().teams;
    teams.OpponentTagTeam()->GetActiveTagPlayer()->HealthMgr()->ResetHealthToZero();
    // Of two that fall at once the player's robot stays up: its last one fights on against whoever comes in.
    if (teams.AreAllDead(eRobotType::USER_ROBOT)) Other()->m_HealthManager->m_CurrentHealth = 1;
    AITaggingController& tagging = AITaggingController::Instance();
    if (Ptr<TagData> next = tagging.GetNextPlayerToTagIn()) return tagging.PerformTagInTagOut(next, exit);
    teams.SwapRobot(me.PlayerType(), teams.GetNextOpponentIndex(), exit);
    PanelGamePlayerEvents::OnTagCharacterEvent3v3(false, teams.GetActiveOpponentIndex(), teams.GetPrevOpponentIndex());
}

bool Ending::DecideUserAtZero(CharacterState& s) {
    ZELTTagManager& teams = Fight::Current().teams;
    if (Other()->m_HealthManager->m_CurrentHealth <= 0) {  // both at once: the player's stays up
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

// The blow that decides a fight has a moment of its own, whoever lands it and however the beaten one goes down.
void Ending::ShowIfBeaten() {
    if (!Fight::Current().rules.FallsAtZero()) return;
    bool isDecided = Other()->IsCharacterDead();  // when both fall at once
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

// A beaten robot does not come back to its guard first.
bool Ending::GoesDownNow() const {
    bool isHit = me.IsInAttackReaction() || me.IsInBlockReaction();
    return isHit && !me.IsDown() && me.IsCharacterDead() && me.mechanimanimState->secondsPlayed > 0.08f;
}

// The beaten robot is seen to fall, slowly, before the other one celebrates.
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

// --- Victory

// Where both robots are of one kind, the name alone would not say who has won.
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
    if (auto* props = ModifierManager::Instance()) props->DisableAllModifiers();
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

// --- The rip-off: a beaten robot loses a part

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

// Three robots turn round for it.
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
