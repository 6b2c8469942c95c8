#include "fight/fighter/SpecialMoves.h"

#include <algorithm>
#include <utility>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/CardTypes.h"
#include "engine/scene/Time.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "player/QuestCallbackManager.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/events/TutorialEvents.h"

using Trigger = eAbilityTriggerType;
using Notice = PanelGameNotificationEvents;

namespace {

constexpr CharacterState FailOf(CharacterState special) { return CharacterState(int(special) + 1); }
constexpr CharacterState BlockReactionTo(CharacterState special) {
    return CharacterState(int(States::ReactionTo(special)) + 1);
}
constexpr int NumberOf(CharacterState special) { return (int(special) - int(CharacterState::SpecialMove1)) / 2 + 1; }
eSpCameraState CameraOf(CharacterState special) {
    return eSpCameraState(int(eSpCameraState::SpecialMove1) + NumberOf(special) - 1);
}
constexpr float NearlyUp = 0.1f;  // seconds before a robot that gets up can act, from which it counts as standing
constexpr float SpecialStop = 0.1f;
constexpr float SeenIn = 0.25f;  // seconds; a special move waits for an opponent's attack that lands by then
// Seconds after an opponent's attack has missed, in which a special move still waits.
constexpr float MissSeenIn = 0.12f;
// Seconds until the robot can act again after its special move was guarded or has missed.
constexpr float MissedOpenSeconds = 1;
// Seconds in which the picture returns after a special move. Short, so that the player soon sees where the robots
// stand.
constexpr float FadeSeconds = 0.3f;
// Seconds without any attack after a special move, in which the player can find both robots.
constexpr float StillSeconds = 0.8f;
bool IsSignature(CharacterState special) { return special == CharacterState::SpecialMove3; }

}  // namespace

int SpecialMoves::Side() const { return me.IsUserRobot() ? 1 : 2; }

void SpecialMoves::PerformSpecialMove(CharacterState value) {
    InputBuffer::currSpecialMoveState = value;
    AnimationController& other = *Other();
    if (me.m_HealthManager->m_CurrentHealth <= 0 || other.m_HealthManager->m_CurrentHealth <= 0) {
        InputBuffer::bIsSwipeEnable = false;  // otherwise the stick would wait for the end of the quick-time event
        return;
    }
    me.abilities.RaiseTrigger(IsSignature(value) ? Trigger::INIT_SIGNATURE : Trigger::INIT_SHARED_SP);
    if (GuidedFight::IsFirst()) {
        me.StartRoutine("SuccessfulSpecialMove", me.SuccessfulSpecialMove(value, 0.1f));
        return;
    }
    if (!me.footing.IsOpponentInRange(value) || !me.footing.IsOpponentSufficientlyAligned()) {
        MissedSpecialMove(value);
    } else if (MeetsGuard()) {
        BlockedSpecialMove(value);
    } else {
        me.StartRoutine("SuccessfulSpecialMove", me.SuccessfulSpecialMove(value, 0));
        return;
    }
    UpdateBGPSpecial();
}

// A guard that the AI has only just raised doesn't count, because the AI would seem to react to the button.
bool SpecialMoves::MeetsGuard() const {
    if (me.IsUserRobot() && TutorialEvents::IsInGuidedFight() && !knowsOpening) return false;
    constexpr float Seen = 0.2f;  // seconds
    const AnimationController& other = *Other();
    bool isSeen = other.IsUserRobot() || other.blows.GuardSeen() >= Seen;
    return (other.IsInBlock() && isSeen) || Time::Now() < other.blows.guardsTill;
}

bool SpecialMoves::IsForestalled() const {
    const AnimationController& other = *Other();
    float left = other.SecondsUntilHit();
    return other.IsInOffense() && left > -MissSeenIn && left < SeenIn;
}

bool SpecialMoves::IsOtherLying() const {
    return Other() && Other()->IsDown() && Other()->GetState() != CharacterState::GetUp;
}

bool SpecialMoves::IsOtherRising() const {
    return Other() && Other()->GetState() == CharacterState::GetUp && Other()->SecondsUntilReady() > NearlyUp;
}

Routine AnimationController::SuccessfulSpecialMove(CharacterState value, float waitTime) {
    if (waitTime > 0) co_await Seconds(waitTime);
    if (!Opponent()) co_return;
    if (specials.Connect(value)) {
        co_await EndOfFrame();
        specials.Freeze();
    }
    specials.Play(value);
}

bool SpecialMoves::Connect(CharacterState value) {
    AnimationController& other = *Other();
    if (!GuidedFight::IsInFirstTutorial()) Notice::OnSpecialPerform(value, me.PlayerType(), true);
    InputBuffer::currSpecialMoveState = value;
    if (value != CharacterState::SpecialMove1) InputBuffer::bIsSwipeEnable = true;

    PlaceForSpecial(value);
    me.SetState(value, 0.1f);
    other.blows.comboCounter = 0;
    other.SetState(States::ReactionTo(value), 0.1f);
    FilmSpecial(value, MoveName(value));
    QTEventManager::Instance().StartSpTapping(value, me.PlayerType());
    eTutorialControlState step = TutorialEvents::TutorialControlState();
    bool isAskedFor = (step == eTutorialControlState::SPBUTTON1_PLAY && value == CharacterState::SpecialMove1) ||
                      (step == eTutorialControlState::SPBUTTON3_PLAY && IsSignature(value));
    if (!me.IsUserRobot() || !GuidedFight::IsFirst() || !isAskedFor) return false;
    PanelIngameTutorialEvents::OnPerformSpecial(step);
    return true;
}

void SpecialMoves::SoundBegin(CharacterState special) {
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP" + std::to_string(NumberOf(special)) + "_Move_Activate",
                                  false, 0);
    FightSoundEvents::OnSpecialAudio(true, 0.5f);
}

void SpecialMoves::Play(CharacterState value) {
    if (me.IsUserRobot()) ReportSpecialDone(IsSignature(value) ? eCardTier::SP_SIGNATURE : eCardTier::SP_SHARED, false);
    SoundBegin(value);
    UpdateBGPSpecial();
    if (Other()) Other()->specials.UpdateBGPSpecial(), Other()->specials.damageTaken = 0;
    GameStateMachine::SetState(ZELTGameState::Special);
}

void SpecialMoves::PlaceForSpecial(CharacterState value) {
    me.footing.PlaceAtMark(value);
    if (auto* robot = dynamic_cast<NormalRobotConfig*>(me.robotConfiguration))
        robot->ShowHideMoveSpecificWeaponForRobot(me.m_CharacterDetailsRef->m_eNames, eZELTMoveType::Special);
    glm::vec3 place = me.transform().Position();
    place.x += (me.IsUserRobot() ? 1 : -1) * me.footing.RoomFor(value);
    place.y = Other()->transform().Position().y;
    Other()->transform().SetPosition(place);
    me.footing.dashBackValue = Other()->footing.dashBackValue = {0, 0, 0};
}

// If the special camera doesn't film the move, a message shows its name.
void SpecialMoves::Film(eSpCameraState state, const std::string& name) {
    SpecialCamera* camera = me.MySPCam();
    if (camera) camera->SetSPCamState(state, name);
    if (camera && !camera->bSPCamActive) PanelGameNotificationEvents::OnUpdateMoveEvent(Side(), name, 4);
}
void SpecialMoves::FilmSpecial(CharacterState value, const std::string& name) {
    std::string text = value == CharacterState::SpecialMove2 ? Localize("super_txt") + " "
                       : IsSignature(value)                  ? Localize("ultra_txt") + " "
                                                             : "";
    Film(CameraOf(value), text + name);
}

std::string SpecialMoves::MoveName(CharacterState action) const {
    const ZELTDeckObject* move = me.robotConfiguration->m_CurrentDeck.Find(action);
    if (!move) return {};
    const StateInfo& info = move->m_StateInfo;
    const ZELTMoveData* data = FightTables::Current().m_MoveDataCollection->GetMoveDataByName(info.m_MoveName);
    return data ? data->GetLocalizedMoveName(info.m_eLocalizationAltName) : "";
}

void SpecialMoves::Freeze() {
    for (AnimationController* fighter : {&me, Other().Get()}) {
        if (!fighter) continue;
        fighter->specials.defaultSpeed = fighter->myMoveSet->GetAnimationSpeed();
        fighter->myMoveSet->SetAnimationSpeed(0);
    }
    if (me.MySPCam()) me.MySPCam()->defaultSpeed = std::exchange(me.MySPCam()->CameraSpeed, 0.0f);
}
void SpecialMoves::TutorialSP() {
    me.myMoveSet->RestoreAnimationSpeed();
    if (Other()) Other()->myMoveSet->RestoreAnimationSpeed();
    if (me.MySPCam()) me.MySPCam()->CameraSpeed = me.MySPCam()->defaultSpeed;
    InputBuffer::bIsSwipeEnable = true;
}

void SpecialMoves::ReportSpecialDone(eCardTier tier, bool isAnswer) {
    ++Fight::Current().specialsDone;
    const CharacterDetails& robot = *me.m_CharacterDetailsRef;
    QuestCallbackManager::Instance().m_OnSpecialDone(tier, isAnswer, Fight::Current().setup.mode, robot.m_eNames,
                                                     robot.m_characterRarity);
}

void SpecialMoves::BlockedSpecialMove(CharacterState value) {
    AnimationController& other = *Other();
    if (!other.IsInBlock()) other.SetState(CharacterState::UpperBlock, 0);
    other.bIsReadyToAct = false;
    Fail(value, true);
}
void SpecialMoves::MissedSpecialMove(CharacterState value) { Fail(value, false); }

void SpecialMoves::Fail(CharacterState value, bool isGuarded) {
    InputBuffer::ResetSpecialMoveSwipeData();
    failing = me.SetState(FailOf(value), 0.1f) ? value : CharacterState::None;
    willBeGuarded = isGuarded;
}

bool SpecialMoves::IsOnItsWay() const { return failing != CharacterState::None && me.state == FailOf(failing); }

// The result is shown when the special move arrives, not before.
void SpecialMoves::LandFailed() {
    if (!IsOnItsWay() || me.myMoveSet->GetCurrentAnimationTime() < FailedLandsAt) return;
    CharacterState special = std::exchange(failing, CharacterState::None);
    bool isTouched = willBeGuarded || me.footing.IsOpponentInRange(CharacterState::RightPunch);
    if (isTouched && Other()->IsInBlock()) return MeetGuard(special);
    ShowSPMissVFX(special);
    me.blows.StandOpen(MissedOpenSeconds);
    me.PlayCommentry(eCommentryTriggerConditions::SpeicalMiss);
}

void SpecialMoves::MeetGuard(CharacterState special) {
    Notice::OnUpdateMoveEvent(Side(), Localize("special_blocked_text"), Blows::MessageSeconds);
    if (me.IsUserRobot()) Notice::OnWordEvent(2, Localize("k_INGAME_SPECIAL_GUARDED"), false);
    Other()->SetState(BlockReactionTo(special), 0.1f);
    Other()->myMoveSet->clips.Advance(1e-4f);
    me.blows.StopInBlow(SpecialStop);
    Other()->specials.UpdateBGPSpecial();
    me.blows.StandOpen(MissedOpenSeconds);
    me.PlayCommentry(eCommentryTriggerConditions::SpecialBlocked);
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP_Move_Missed", false, 0);
}

void SpecialMoves::ShowSPMissVFX(CharacterState) {
    Notice::OnUpdateMoveEvent(Side(), Localize("special_missed_text"), Blows::MessageSeconds);
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP_Move_Missed", false, 0);
}

void SpecialMoves::UpdateBGPSpecial() {
    if (me.IsInSpecialMoveSuccess() || me.IsInSpecialMoveFail())
        me.battleGauge->DecreamentBGP(me.battleGauge->Threshold(eSP_LEVEL(NumberOf(me.state) - 1)));
    else if (me.IsInSpecialMoveReaction() || me.IsInSpecialMoveBlockReaction())
        me.battleGauge->IncreamentBattleGaugeOnAttack(me.Info(me.state)->bgp);
}

float SpecialMoves::GetDamageMultiplierBaseOnSPReaction(CharacterState reaction) {
    if (!States::IsSpecialReaction(reaction)) return 1;
    return GameVariables::Instance().GetSpecialMoveDamageMultiplier(States::SpecialBefore(reaction));
}

void SpecialMoves::UpdateHealthOnSPDamageEvent(float damage) {
    me.blows.StopInBlow(SpecialStop);
    const AnimationController& performer = *Other();
    float strength = GameVariables::Instance().GetSpecialMoveDamageMultiplier(performer.state);
    float before = me.m_HealthManager->m_DamageInFight;
    me.m_HealthManager->DamageMe(
        performer.blows.OfStrength(performer.state, damage * strength * performer.specials.specialFactor));
    damageTaken += (me.m_HealthManager->m_DamageInFight - before) / me.m_HealthManager->m_ftueMultiplier;
    if (!HasMoreToTake()) me.ending.ShowIfBeaten();
}

bool SpecialMoves::HasMoreToTake() const {
    const auto& moves = FightTables::Current().m_MoveDataCollection;
    const ZELTMoveData* move = moves->GetMoveDataByName(ParseEnum(me.Info(me.state)->animName, eZELTMoveName::None));
    return move && std::ranges::any_of(move->m_EventList, [&](const AnimationEventDetail& event) {
               return event.eventName == "SpecialMoveDamage" &&
                      event.eventTime > me.myMoveSet->GetCurrentAnimationTime();
           });
}

void SpecialMoves::EndSpecialMove() {
    CharacterState special = me.state;
    Notice::OnSpecialPerform(CharacterState::None, me.PlayerType(), false);
    if (me.MySPCam()) me.MySPCam()->SetSPCamState(eSpCameraState::None_);
    me.footing.ResetPosition();
    bool isDecided = me.ending.isOneOfThePlayerHealthZero();
    QTEventManager::Instance().StopSpTapping(isDecided);
    if (!isDecided) {
        PanelGameCameraFadeEvents::OnSetBlackEvent();
        PanelGameCameraFadeEvents::OnFadeInEvent(FadeSeconds);
        me.blows.StopInBlow(StillSeconds);
        GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
        if (!Fight::Current().bIsTimerOverDuringSpecial) {
            me.abilities.RaiseTrigger(IsSignature(special) ? Trigger::SIGNATURE_SUCCESS : Trigger::SPECIAL_SUCCESS);
            if (IsSignature(special))
                me.m_ContenderRef->CheckSignatureMoveAbilityTriggerZELT(me.playerNum, special, false, false, -1);
        }
    }
    if (!isDecided && MayTaunt(special)) Taunt();
    else if (me.Info(special)->nextState != CharacterState::None) me.SetState(me.Info(special)->nextState, 0);
    me.EnableRootMotionComputer();
    FightSoundEvents::OnSpecialAudio(false, 0.5f);
}

// A robot taunts at most once in a round, and only while the opponent still has to get up.
bool SpecialMoves::MayTaunt(CharacterState special) const {
    const AnimationInfo* reaction = Other()->Info(States::ReactionTo(special));
    return !hasTaunted && reaction && reaction->nextState == CharacterState::GetUp &&
           !Fight::Current().bIsTimerOverDuringSpecial && !GuidedFight::IsInFirstTutorial();
}
void SpecialMoves::SoundTaunt() const {
    const std::string& voice = me.m_CharacterDetailsRef->m_soundAssetName;
    // The voice isn't loaded yet if the robot has just come in.
    FightSoundEvents::OnLoadAudioGroups("Characters/" + voice);
    FightSoundEvents::OnPlayAudio(me.IsUserRobot() ? eAudioSource::PLAYER_STATE : eAudioSource::ENEMY_STATE,
                                  "Taunt_" + voice, false, 0);
}

void SpecialMoves::Taunt() {
    hasTaunted = true;
    if (!me.SetState(CharacterState::InfightTaunt, 0)) return;
    SoundTaunt();
    me.battleGauge->IncreamentBattleGaugeOnAttack(me.Info(me.state)->bgp);
    me.abilities.RaiseTrigger(Trigger::TAUNT_SUCCESS);
}

// After a special move, the victim loses a further share of the damage that the move has done. The player's taps or
// swipes raise this share for the opponent's robot, and lower it for the player's.
void SpecialMoves::TakeTaps() {
    float factor = QTEventManager::Instance().SpHealthDamageFactor(), done = std::exchange(damageTaken, 0.0f);
    if (int percent = int(factor * 100); percent >= 1) {
        // In lessons, hits on the opponent have a factor of their own, so the text doesn't say how many points of
        // health the taps have cost.
        const bool isLesson = me.m_HealthManager->m_ftueMultiplier != 1;
        const char* text = me.IsUserRobot() ? "sp_defence_percent_text"
                           : isLesson       ? "sp_damage_lesson_text"
                                            : "sp_damage_percent_text";
        Notice::OnUpdateActionEvent(1, "+" + std::to_string(percent) + Localize(text, int(factor * done)), 3);
    }
    if (me.IsUserRobot()) factor = 0.5f - factor;
    if (factor > 0) {
        bool wasDead = me.IsCharacterDead();
        me.m_HealthManager->updateHealthOnSpecialMoveReactionEnd(factor * done);
        if (!wasDead) me.ending.ShowIfBeaten();
    }
}

void SpecialMoves::EndSpecialReaction() {
    CharacterState reaction = me.state;
    TakeTaps();
    CharacterState next = me.Info(reaction)->nextState;
    bool isRelieved = !me.IsUserRobot() && me.IsCharacterDead() && Fight::Current().teams.CanSwap(false);
    if (next != CharacterState::None) me.SetState(isRelieved ? CharacterState::GetUp : next, 0);
    // The opponent may have been beaten during its own special move.
    if (Other()->IsCharacterDead()) Other()->ending.CheckIfHealthIsZeroInSetState_HealthBleed();
    if (!me.IsInRipOffReaction()) me.EnableRootMotionComputer();
    if (!me.ending.isOneOfThePlayerHealthZero()) GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    OnSpecialOver();
}
