#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/GameParts.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "fight/camera/GameCamera.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/FightSoundEvents.h"
#include "fight/events/PanelGameCameraFadeEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelIngameTutorialEvents.h"
#include "fight/events/TutorialEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/InputBuffer.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/NormalRobotConfig.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/CardTypes.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/events/EventManager.h"
#include "progression/quests/AchievementEvents.h"
#include "progression/quests/QuestCallbackManager.h"

using Trigger = eAbilityTriggerType;
using Notice = PanelGameNotificationEvents;

// --- Special moves: one begins by connecting, being blocked or missing. One that connects is a scene of its own, in
// which both robots follow their clips and the player taps for more or less damage.

namespace {

constexpr CharacterState FailOf(CharacterState special) { return CharacterState(int(special) + 1); }
constexpr CharacterState BlockReactionTo(CharacterState special) {
    return CharacterState(int(States::ReactionTo(special)) + 1);
}
// 1, 2 or 3
constexpr int NumberOf(CharacterState special) { return (int(special) - int(CharacterState::SpecialMove1)) / 2 + 1; }
eSpCameraState CameraOf(CharacterState special) {
    return eSpCameraState(int(eSpCameraState::SpecialMove1) + NumberOf(special) - 1);
}
constexpr float SpecialStop = 0.1f;  // seconds, at each of its blows
bool IsSignature(CharacterState special) { return special == CharacterState::SpecialMove3; }

}  // namespace

void AnimationController::PerformSpecialMove(CharacterState value) {
    InputBuffer::currSpecialMoveState = value;
    AnimationController& other = *opponentAnimController;
    // A beaten robot, whose end may begin in this same frame, performs none either.
    if (m_HealthManager->m_CurrentHealth <= 0 || other.m_HealthManager->m_CurrentHealth <= 0) return;
    RaiseTrigger(*this, other, IsSignature(value) ? Trigger::INIT_SIGNATURE : Trigger::INIT_SHARED_SP);
    if (GuidedFight::IsFirst()) {
        StartRoutine("SuccessfulSpecialMove", SuccessfulSpecialMove(value, 0.1f));
        return;
    }
    if (!IsOpponentInRange(value) || !IsOpponentSufficientlyAligned()) {
        MissedSpecialMove(value);
    } else if (other.IsInBlock()) {
        BlockedSpecialMove(value);
    } else {
        StartRoutine("SuccessfulSpecialMove", SuccessfulSpecialMove(value, 0));
        return;
    }
    UpdateBGPSpecial();
    other.UpdateBGPSpecial();
}

Routine AnimationController::SuccessfulSpecialMove(CharacterState value, float waitTime) {
    if (waitTime > 0) co_await Seconds(waitTime);
    if (!opponentAnimController) co_return;
    AnimationController& other = *opponentAnimController;
    if (!GuidedFight::IsInFirstTutorial()) Notice::OnSpecialPerform(value, m_ePlayerType, true);
    InputBuffer::currSpecialMoveState = value;
    if (value != CharacterState::SpecialMove1) InputBuffer::bIsSwipeEnable = true;

    PlaceForSpecial(value);
    SetState(value, 0.1f);
    other.comboCounter = 0;
    other.SetState(States::ReactionTo(value), 0.1f);
    FilmSpecial(value);
    QTEventManager::Instance().StartSpTapping(value, m_ePlayerType);
    eTutorialControlState step = TutorialEvents::TutorialControlState();
    bool isAskedFor = (step == eTutorialControlState::SPBUTTON1_PLAY && value == CharacterState::SpecialMove1) ||
                      (step == eTutorialControlState::SPBUTTON3_PLAY && IsSignature(value));
    if (IsUserRobot() && GuidedFight::IsFirst() && isAskedFor) {
        PanelIngameTutorialEvents::OnPerformSpecial(step);
        co_await EndOfFrame();
        Freeze();
    }
    if (IsUserRobot()) ReportSpecialDone(value);
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP" + std::to_string(NumberOf(value)) + "_Move_Activate",
                                  false, 0);
    FightSoundEvents::OnSpecialAudio(true, 0.5f);
    UpdateBGPSpecial();
    if (opponentAnimController) opponentAnimController->UpdateBGPSpecial();
    GameStateMachine::SetState(ZELTGameState::Special);
}

// The performer stands where the clip wants him; the victim at his arm's length.
void AnimationController::PlaceAtMark(CharacterState value) {
    const AnimationInfo* info = Info(value);
    float x = info ? info->spawnPositionX : 0;
    transform().SetPosition({IsUserRobot() ? x : -x, myPos.y, myPos.z});
    transform().SetRotation(myRot);
    DisableRobotColliders();
}
float AnimationController::RoomFor(CharacterState value) const {
    float bodies = defaultCapsuleRadius + opponentAnimController->defaultCapsuleRadius;
    return std::max(Info(value) ? Info(value)->hitDist : 0, bodies + 0.15f);
}
void AnimationController::PlaceForSpecial(CharacterState value) {
    PlaceAtMark(value);
    if (auto* robot = dynamic_cast<NormalRobotConfig*>(robotConfiguration))
        robot->ShowHideMoveSpecificWeaponForRobot(m_CharacterDetailsRef->m_eNames, eZELTMoveType::Special);
    glm::vec3 place = transform().Position();
    place.x += (IsUserRobot() ? 1 : -1) * RoomFor(value);
    place.y = opponent->transform.Position().y;
    opponent->transform.SetPosition(place);
    dashBackValue = opponentAnimController->dashBackValue = {0, 0, 0};
}

void AnimationController::FilmSpecial(CharacterState value) {
    std::string text = value == CharacterState::SpecialMove2 ? Localize("super_txt") + " "
                       : IsSignature(value)                  ? Localize("ultra_txt") + " "
                                                             : "";
    if (m_objSpecialCamera) m_objSpecialCamera->SetSPCamState(CameraOf(value), text + MoveName(value));
}

std::string AnimationController::MoveName(CharacterState action) const {
    const ZELTDeckObject* move = robotConfiguration->m_CurrentDeck.Find(action);
    if (!move) return {};
    const StateInfo& info = move->m_StateInfo;
    const ZELTMoveData* data = Fight::Current().tables.m_MoveDataCollection->GetMoveDataByName(info.m_MoveName);
    return data ? data->GetLocalizedMoveName(info.m_eLocalizationAltName) : "";
}

// The first guided fight stops the scene and explains the tapping.
void AnimationController::Freeze() {
    for (AnimationController* fighter : {this, opponentAnimController.Get()}) {
        if (!fighter) continue;
        fighter->defaultSpeed = fighter->myMoveSet->GetAnimationSpeed();
        fighter->myMoveSet->SetAnimationSpeed(0);
    }
    if (m_objSpecialCamera) m_objSpecialCamera->defaultSpeed = std::exchange(m_objSpecialCamera->CameraSpeed, 0.0f);
    InputBuffer::bIsSwipeEnable = false;
}
void AnimationController::TutorialSP() {
    myMoveSet->RestoreAnimationSpeed();
    if (opponentAnimController) opponentAnimController->myMoveSet->RestoreAnimationSpeed();
    if (m_objSpecialCamera) m_objSpecialCamera->CameraSpeed = m_objSpecialCamera->defaultSpeed;
    InputBuffer::bIsSwipeEnable = true;
}

void AnimationController::ReportSpecialDone(CharacterState value) {
    eCardTier tier = IsSignature(value) ? eCardTier::SP_SIGNATURE : eCardTier::SP_SHARED;
    const CharacterDetails& robot = *m_CharacterDetailsRef;
    GameParts::Quests().m_OnSpecialDone(tier, false, Fight::Current().setup.mode, robot.m_eNames,
                                        robot.m_characterRarity);
    AchievementEvents::m_OnSpecialDone(tier, false);
}

void AnimationController::BlockedSpecialMove(CharacterState value) {
    InputBuffer::ResetSpecialMoveSwipeData();
    Notice::OnUpdateMoveEvent(Side(), Localize("special_blocked_text"), 2);
    opponentAnimController->SetState(BlockReactionTo(value), 0.1f);
    SetState(FailOf(value), 0.1f);
    PlayCommentry(eCommentryTriggerConditions::SpecialBlocked);
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP_Move_Missed", false, 0);
}

void AnimationController::MissedSpecialMove(CharacterState value) {
    InputBuffer::ResetSpecialMoveSwipeData();
    ShowSPMissVFX(value);
    SetState(FailOf(value), 0.1f);
    PlayCommentry(eCommentryTriggerConditions::SpeicalMiss);
}
void AnimationController::ShowSPMissVFX(CharacterState) {
    Notice::OnUpdateMoveEvent(Side(), Localize("special_missed_text"), 2);
    FightSoundEvents::OnPlayAudio(eAudioSource::PLAYER, "SP_Move_Missed", false, 0);
}

// The performer pays for the level; whom it hits or who blocks it gains.
void AnimationController::UpdateBGPSpecial() {
    if (IsInSpecialMoveSuccess() || IsInSpecialMoveFail())
        battleGauge->DecreamentBGP(battleGauge->Threshold(battleGauge->mCurrentSplevel));
    else if (IsInSpecialMoveReaction() || IsInSpecialMoveBlockReaction())
        battleGauge->IncreamentBattleGaugeOnAttack(Info(state)->bgp);
}

float AnimationController::GetDamageMultiplierBaseOnSPReaction(CharacterState reaction) {
    if (!States::IsSpecialReaction(reaction)) return 1;
    constexpr int shift = int(CharacterState::SpecialMove1Reaction) - int(CharacterState::SpecialMove1);
    return GameVariables::Instance().GetSpecialMoveDamageMultiplier(CharacterState(int(reaction) - shift));
}

void AnimationController::UpdateHealthOnSPDamageEvent(float damage) {
    StopInBlow(SpecialStop);
    const AnimationController& performer = *opponentAnimController;
    float strength = GameVariables::Instance().GetSpecialMoveDamageMultiplier(performer.state);
    TakeBlow(damage * strength * performer.specialFactor, false);
    PerfectKO = FlawLessVictory = false;
    if (!HasMoreToTake()) ShowIfBeaten();
}

bool AnimationController::HasMoreToTake() const {
    const auto& moves = Fight::Current().tables.m_MoveDataCollection;
    const ZELTMoveData* move = moves->GetMoveDataByName(ParseEnum(Info(state)->animName, eZELTMoveName::None));
    return move && std::ranges::any_of(move->m_EventList, [&](const AnimationEventDetail& event) {
               return event.eventName == "SpecialMoveDamage" && event.eventTime > myMoveSet->GetCurrentAnimationTime();
           });
}

// --- Their end: the performer's clip ends the scene, the victim's brings what the tapping has earned.

bool AnimationController::isOneOfThePlayerHealthZero() const {
    return m_HealthManager->m_CurrentHealth <= 0 || opponentAnimController->m_HealthManager->m_CurrentHealth <= 0;
}

void AnimationController::EndSpecialMove() {
    CharacterState special = state;
    AnimationController& other = *opponentAnimController;
    Notice::OnSpecialPerform(CharacterState::None, m_ePlayerType, false);
    if (m_objSpecialCamera) m_objSpecialCamera->SetSPCamState(eSpCameraState::None_);
    ResetPosition();
    bool isDecided = isOneOfThePlayerHealthZero();
    QTEventManager::Instance().StopSpTapping(isDecided);
    PanelGameCameraFadeEvents::OnSetBlackEvent();
    PanelGameCameraFadeEvents::OnFadeInEvent(1);
    if (!isDecided) {
        GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
        if (!Fight::Current().bIsTimerOverDuringSpecial) {
            RaiseTrigger(*this, other, IsSignature(special) ? Trigger::SIGNATURE_SUCCESS : Trigger::SPECIAL_SUCCESS);
            if (IsSignature(special))
                m_CharacterDetailsRef->CheckSignatureMoveAbilityTriggerZELT(playerNum, special, false, false, -1);
        }
    }
    if (!isDecided && MayTaunt(special)) Taunt();
    else if (Info(special)->nextState != CharacterState::None) SetState(Info(special)->nextState, 0);
    EnableRootMotionComputer();
    FightSoundEvents::OnSpecialAudio(false, 0.5f);
}

// A robot taunts once a round, while the other one gets up far away.
bool AnimationController::MayTaunt(CharacterState special) const {
    const AnimationInfo* reaction = opponentAnimController->Info(States::ReactionTo(special));
    return !hasTaunted && reaction && reaction->nextState == CharacterState::GetUp &&
           !Fight::Current().bIsTimerOverDuringSpecial && !GuidedFight::IsInFirstTutorial();
}
void AnimationController::Taunt() {
    hasTaunted = true;
    if (!SetState(CharacterState::InfightTaunt, 0)) return;
    battleGauge->IncreamentBattleGaugeOnAttack(Info(state)->bgp);
    RaiseTrigger(*this, *opponentAnimController, Trigger::TAUNT_SUCCESS);
}

void AnimationController::TakeTaps(CharacterState reaction) {
    float factor = QTEventManager::Instance().SpHealthDamageFactor();
    if (int percent = int(factor * 100); percent >= 1)
        Notice::OnUpdateActionEvent(1,
                                    "+" + std::to_string(percent) +
                                        Localize(IsUserRobot() ? "sp_defence_percent_text" : "sp_damage_percent_text"),
                                    3);
    if (IsUserRobot()) factor = 0.5f - factor;  // the player has defended
    if (factor > 0) {
        m_fDamageVal = factor * GetDamageMultiplierBaseOnSPReaction(reaction);
        bool wasDead = IsCharacterDead();
        m_HealthManager->updateHealthOnSpecialMoveReactionEnd(m_fDamageVal);
        if (!wasDead) ShowIfBeaten();
    }
}

void AnimationController::EndSpecialReaction() {
    CharacterState reaction = state;
    TakeTaps(reaction);
    CharacterState next = Info(reaction)->nextState;
    // Beaten by the move, it makes room for a team mate.
    bool isRelieved = !IsUserRobot() && IsCharacterDead() && Fight::Current().teams.CanSwap(false);
    if (next != CharacterState::None) SetState(isRelieved ? CharacterState::GetUp : next, 0);
    EnableRootMotionComputer();
    if (!isOneOfThePlayerHealthZero()) GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    OnSpecialOver();
}
