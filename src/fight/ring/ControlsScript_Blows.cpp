#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/MatchTypes.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingTuning.h"
#include "ui/events/FightSoundEvents.h"

using Trigger = eAbilityTriggerType;

namespace {

constexpr float ReelSeconds = 0.18f, ThrownSeconds = 1;
// Seconds of stun after a parry, in addition to the frames of the balancing values.
constexpr float Parried = 0.85f;

}  // namespace

eRingOutcome ControlsScript::Take(const Card& card, CharacterState blow, float factor) {
    if (role_ == eRingRole::Dodging && !HasJustLeapt()) {
        energy_.AddEnergyOnDodge();
        Tell(eGameplayAction::DODGE);
        Raise(Trigger::DODGE_SUCCESS);
        Raise(Trigger::ALL);
        return eRingOutcome::Missed;
    }
    if (role_ >= eRingRole::Down) return eRingOutcome::Missed;
    bool isGrip = card.isSpecial();
    factor *= match_->Heat() * (1 + other_->hitStreakPercent_ / 100);
    if (HasGuardUp())
        if (eRingOutcome outcome = TakeOnGuard(card, blow, factor); outcome != eRingOutcome::Landed) return outcome;
    bool landsToo = WouldTrade(), isStopped = role_ == eRingRole::Gripping && !landsToo && !hasLanded_;
    bool isInCharge = isStopped && playing_.IsCharge();
    bool isMutual = landsToo || other_->hasLanded_;
    // A blow that began before anybody could see the charge was luck, so it only does the usual damage.
    bool isAnswer = other_->beganAt_ - beganAt_ >= double(RingTuning::Now().reflex);
    if (isInCharge && !isGrip) factor *= isAnswer ? RingTuning::Now().stopped : 1, ++other_->tally.stops;
    else if (!isGrip && LooksOpen()) factor *= RingTuning::Now().open;
    EndAnnouncement();
    if (isStopped) Say("k_RING_STOPPED");
    if (isStopped) Tell(isInCharge ? eGameplayAction::CHARGE_INTERRUPT : eGameplayAction::SPECIAL_INTERRUPT);
    else if (role_ == eRingRole::Taunting) Tell(eGameplayAction::TAUNT_INTERRUPT);
    wanted_ = eButton::MAX, sinceOpen_ = 9;
    if (landsToo) Trade();
    if (const auto& gain = robot_->m_ContenderRef->m_TauntAbility; gain && gain->IsActive()) gain->StopAbility(true);

    AnimationController& attacker = *other_->robot_;
    const AnimationInfo* info = attacker.Info(blow);
    attacker.blows.StopInBlow(isGrip || !info ? 0.12f : info->hitStopTime * 0.6f);
    robot_->blows.SeeFirstHit();
    if (!isGrip) {  // raised first, so that abilities which start now count for this blow
        if ((other_->hits_ + 1) % 10 == 0) other_->Raise(Trigger::COMBO_NUMBER);
        other_->Raise(Trigger::HIT_SUCCESS);
        other_->Raise(Trigger::ALL);
    }
    float damage = card.GetDamage(isGrip ? Card::Part::Grab : Card::Part::Move, *attacker.ContenderRef()) * factor;
    Blow hit(attacker, damage);
    hit.mayBeCritical = !isGrip;
    hit.showsItsDamage = !isGrip || !card.IsDecider();
    robot_->m_HealthManager->DamageMe(hit);
    energy_.AddEnergyGotHit(other_->Health());
    if (isGrip) {  // a hold follows, and ends this robot's streak of hits
        EndHitStreak();
        return eRingOutcome::Landed;
    }
    other_->energy_.AddEnergyOnHit(Health());
    attacker.blows.ReportHit(blow);
    CharacterState reaction = States::ReactionTo(blow);
    // A robot whose blow has already landed isn't countered.
    bool isInBlow = role_ == eRingRole::Striking && landsIn_ > 0;
    if (isInBlow && robot_->IsInOffense() && !isMutual) robot_->blows.BeCountered(reaction);
    bool isThrown = robot_->Info(reaction) && robot_->Info(reaction)->nextState == CharacterState::GetUp;
    Push(isThrown ? -1.2f : -0.3f, 0.15f);
    if (isThrown) {
        ShowHit(eRingRole::Down, reaction);
        StandUp(ThrownSeconds);
    } else {
        RestartRoutine("Move", Reel(reaction, ReelSeconds));
    }
    robot_->myMoveSet->clips.Advance(1e-4f);  // starts the clip's sounds and effects before the hit stop
    robot_->PlayCommentry(eCommentryTriggerConditions::Toe_To_Toe_Generic);
    if (IsBeaten() && !std::exchange(hasStaggered_, true)) Stagger();
    return eRingOutcome::Landed;
}

// The hit that takes the last health can daze the robot, and then fills the attacker's energy.
void ControlsScript::Stagger() {
    AnimationController& attacker = *other_->robot_;
    if (match_->Kind().hasLadder) other_->Tell("k_RING_TO_BELT", 2);
    const Ptr<AbilityBase>& stun = attacker.ContenderRef()->m_StunAbility;
    if (!stun || match_->Kind().hasSubmissions) return;
    if (match_->IsAmongFirst() && !IsPlayer()) stun->StartAbilityForced(attacker.playerNum);
    else stun->CheckForAbilityTrigger(attacker.playerNum);
    if (!stun->IsActive()) return;
    if (IsPlayer() && role_ < eRingRole::Down) dazedFor_ = 0;
    other_->energy_.fillEnergy();
}

bool ControlsScript::LooksOpen() const {
    constexpr float Rises = 0.07f;
    return wasStopped_ || role_ == eRingRole::Open || sinceOpen_ < Rises;
}

// A guard still counts while it is being lowered, as long as the arms are more up than down.
bool ControlsScript::HasGuardUp() const {
    if (IsPlayer() && role_ == eRingRole::Free && guard_.IsHeld()) return true;
    bool isUp = role_ == eRingRole::Guarding || (role_ <= eRingRole::Taunting && guard_.IsStillUp());
    return isUp && (IsPlayer() || guard_.SeenFor() >= GuardRises);
}

// Returns `Landed` if the guard doesn't help.
eRingOutcome ControlsScript::TakeOnGuard(const Card& card, CharacterState blow, float factor) {
    bool isCharge = card.m_specialTier == eCardTier::SP_CHARGE, isGrip = card.isSpecial();
    const Contender& attacker = *other_->robot_->ContenderRef();
    bool isUnstoppable = isCharge && attacker.GetAbilityByCategory(eAbilityCategoryType::CHARGE_UNBLOCKABLE);
    // If the balancing values allow no parries of charges, a usual guard stops charges instead.
    bool goesThrough = isUnstoppable || card.m_blockableType == eCardBlockableType::UNBLOCKABLE ||
                       (isCharge && RingNumbers().parryChargeEnabled);
    bool canParry = !isUnstoppable && card.m_blockableType != eCardBlockableType::UNBLOCKABLE &&
                    (!isCharge || RingNumbers().parryChargeEnabled);
    float upFor = IsPlayer() ? guard_.HeldFor() : guard_.SeenFor() - GuardRises;
    bool isParry = guard_.MayParry() && upFor <= match_->ParryTime(isCharge) && canParry;
    if (!isParry && goesThrough) {
        Say("k_RING_BROKEN");
        return eRingOutcome::Landed;
    }
    if (role_ != eRingRole::Guarding) {
        if (IsPlayer() && role_ == eRingRole::Striking)
            wanted_ = playing_.m_type == eMoveType::TAP ? eButton::TAP : eButton::RIGHT_SWIPE,
            wantedFor_ = RingTuning::Now().kept;
        StopRoutine("Move");
        Show(eRingRole::Guarding, CharacterState::UpperBlock, {}, 0.02f);
    }
    energy_.AddEnergyOnBlock(other_->Health());
    if (!isGrip) other_->energy_.ConsumeEnergyOnBlock();
    other_->SetHitStreakDamagePercent(0);
    guard_.Block();
    robot_->blows.FlawLessVictory = false;
    Raise(Trigger::BLOCK_SUCCESS);
    Raise(Trigger::ALL);
    robot_->blows.StopInBlow(0.06f);
    constexpr int toBlocked = int(CharacterState::LeftPunchBlockReaction) - int(CharacterState::LeftPunch);
    robot_->Show(isGrip ? CharacterState::LeftPunchBlockReaction : CharacterState(int(blow) + toBlocked), {}, 0.02f);
    robot_->myMoveSet->clips.Advance(1e-4f);
    if (isParry) {
        ++tally.parries;
        Tell(eGameplayAction::PARRY, 2);
        Raise(Trigger::PARRY_SUCCESS);
        other_->Push(-0.4f, 0.2f);
        // The player recovers sooner, because nobody can see beforehand that a guard of the AI will be a parry.
        const GAMEPLAY_VARIABLES& n = RingNumbers();
        int frames = other_->IsPlayer() ? (isGrip ? n.INITBLOCK_STUNFRAMES : n.BLOCKED_STUNFRAMES)
                                        : (isGrip ? n.INITBLOCK_STUNFRAMES_AI : n.BLOCKED_STUNFRAMES_AI);
        float openFor = Parried + float(frames) / MoveInfo::fps;
        other_->Stun(openFor);
        other_->robot_->PlayCommentry(eCommentryTriggerConditions::Stun);
        if (other_->IsPlayer()) PanelGameNotificationEvents::OnOpenEvent(1, openFor);
        else PanelGameNotificationEvents::OnAdviceEvent(2, Localize("k_RING_PARRIED"), openFor);
        return eRingOutcome::Parried;
    }
    Say("k_RING_GUARDED");
    robot_->PlayCommentry(eCommentryTriggerConditions::ActionBlocked);
    if (!isGrip) {
        Blow hit(*other_->robot_, card.GetDamage(Card::Part::Move, attacker) * factor);
        hit.isGuarded = true;
        robot_->m_HealthManager->DamageMe(hit);
    }
    Push(-0.25f, 0.12f);
    return eRingOutcome::Guarded;
}
