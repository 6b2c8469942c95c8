#include "fight/fighter/Blows.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/AnimationControllerObserver.h"
#include "fight/fighter/AnimationEvents.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

using Trigger = eAbilityTriggerType;
using Notice = PanelGameNotificationEvents;

namespace {
// Seconds until an attacker can act again: after a guarded light attack; after a heavy attack that didn't hit.
constexpr float OpenSeconds = 0.6f, HeavyOpenSeconds = 0.85f;
// Hits that are at most so many seconds apart land together; seconds before the earlier one at which this is prepared.
constexpr float LandTogetherWithin = 0.075f, JoinedWithin = 0.15f;
// An attack on an open robot lands in time if it begins at least so many seconds before that robot can act again: if
// the open robot is the AI's, and if it is the player's. For the AI's robot, the message OPEN! ends at that moment,
// too.
constexpr float OpenMessageEndsEarly = 0.07f, PlayerOpenEndsEarly = 0.2f;
constexpr float OpenMessageLasts = 0.5f;   // seconds for which the message OPEN! is shown at least
constexpr float GuardBreakerTakes = 0.7f;  // seconds from the start of a guard breaker to its hit, at least
// Speed of the clip while a delayed guard breaker crouches; seconds from the end of the crouch to the hit.
constexpr float CrouchSpeed = 0.03f, JumpTakes = 0.7f;
// Speed of the clip while the robot stands up to jump, and the second of the clip at which it stands.
constexpr float RiseSpeed = 2, StandsAt = 0.42f;
constexpr float LatestLeap = 0.4f;  // seconds; an opponent that can't act within this time can't escape a guard breaker
// Factor on the damage of a hit if the victim was vulnerable, or guarded against a guard breaker.
constexpr float OpenDamageFactor = 2;
// Share of an attack's damage that a robot takes while that attack can't stop its guard breaker. The robot's guard
// value lowers the damage further.
constexpr float BracedDamageShare = 0.5f;
constexpr float BlockedStopShare = 0.6f, CounterStopShare = 1.35f;
// Hits in a combo. The last one pushes the victim further back, and only a heavy attack may still follow.
constexpr int MaxComboHits = 3;
// Seconds after a hit from which the next attack of a combo may begin; factor on the push of the last hit; share of the
// damage that each further hit loses.
constexpr float ComboDelay = 0.01f, LastHitPushFactor = 3, DamageLostPerHit = 0.25f;
constexpr std::int16_t MaxComboMoves = 5;

bool HasRoomToLeap(const AnimationController& robot) {
    // Metres that a leap back needs between the attacker and the wall behind the victim.
    constexpr float LeavesBehind = 2.6f;
    float behind = RingHalfLength + robot.transform().Position().x - robot.footing.capsuleRadius;
    return robot.footing.OpponentDistance() + behind > LeavesBehind;
}

bool IsInLPFarAttack(CharacterState s) {
    return States::IsOneOf(s, CharacterState::RightHook, CharacterState::RightLowercut);
}
}  // namespace

CharacterState Blows::BlowState() const { return strikingState != CharacterState::None ? strikingState : me.state; }

bool Blows::IsOpen() const { return isOpen && !me.bIsReadyToAct; }
bool Blows::IsOpenForLong() const { return IsOpen() && me.SecondsUntilReady() > 0.45f; }

bool Blows::IsVulnerable() const {
    if (me.state == CharacterState::Stun) return true;
    return IsOpen() ? Time::Now() <= doubleDamageUntil : me.IsInHPAttack() && !isHeldBack && charge == 0;
}

bool Blows::MayGuardOpen() const {
    constexpr float rises = 0.1f;  // seconds
    const AnimationController* other = Other().Get();
    float left = other && other->IsInOffense() ? other->SecondsUntilHit() : 0;
    return IsOpen() && left > 0 && left < rises && other->blows.leavesGuard;
}

bool Blows::IsGuardSinking() const {
    return Time::Now() < guardsTill && !me.IsInOffense() && !me.IsInReaction() && !me.IsInSpecialMoveFail() &&
           !me.IsDashing();
}

bool Blows::HasGuardUp() const {
    if (me.IsInBlock() || me.IsInBlockReaction()) return true;
    return IsGuardSinking() && (me.IsUserRobot() || guardSeen >= GuardRises);
}

void Blows::StepGuard() {
    if (me.IsInBlock() || me.IsInBlockReaction()) guardSeen += Time::Delta();
    else if (!IsGuardSinking()) guardSeen = 0;
}

bool Blows::IsPausing() {
    if (hitSuccessSince < delayAfterSuccessiveHits) {
        hitSuccessSince += Time::Delta();
        return true;
    }
    if (hitSuccessCount >= maxHitSuccess) hitSuccessCount = 0;
    return false;
}

void Blows::ResetForRound() {
    comboCounter = 0;
    NoOfSucessfullHit = 0;
    PerfectKO = FlawLessVictory = false;  // a victory in several rounds doesn't count as flawless
}

bool Blows::HasReachedHitFrame() const {
    if (!me.mechanimanimState || States::IsStaged(me.state) || me.IsInSpecialMoveBlockReaction()) return false;
    float now = me.myMoveSet->GetCurrentAnimationTime(), hit = me.HitFrameTime();
    bool isFirstStep = prevFrameRenderAnimTime == 0;
    return now > prevFrameRenderAnimTime && now >= hit && (hit > prevFrameRenderAnimTime || isFirstStep);
}

bool Blows::CheckForHitFrame() {
    bool isReached = HasReachedHitFrame();
    prevFrameRenderAnimTime = me.animTime = me.myMoveSet->GetCurrentAnimationTime();
    return isReached;
}

void Blows::StrikeIfDue() {
    if (me.CanStrike() && CheckForHitFrame()) DealBlow();
}

void Blows::MeetAtOnce(AnimationController& first, AnimationController& second) {
    for (const AnimationController* fighter : {&first, &second})
        // Hits don't land together then, because a quicker attack stops a guard breaker.
        if (!CollisionController::CanGuardStop(fighter->state)) return;
    auto left = [](const AnimationController& fighter) {
        return fighter.IsInOffense() && fighter.footing.WillReach() ? fighter.SecondsUntilHit() : 0;
    };
    float one = left(first), two = left(second), earlier = std::min(one, two);
    float apart = std::abs(one - two);
    if (earlier <= 0 || earlier > JoinedWithin || apart < 1e-4f || apart > LandTogetherWithin) return;
    float step = Time::Delta(), meets = (std::floor((one + two) / 2 / step) + 0.5f) * step;
    first.mechanimanimState->speed *= one / meets;
    second.mechanimanimState->speed *= two / meets;
}

void Blows::RecoverTogether(AnimationController& first, AnimationController& second) {
    auto reels = [](const AnimationController& fighter) { return fighter.IsInAttackReaction() && !fighter.IsDown(); };
    if (!reels(first) || !reels(second)) return;
    float one = first.SecondsUntilReady(), two = second.SecondsUntilReady(), both = (one + two) / 2;
    first.mechanimanimState->speed *= one / both;
    second.mechanimanimState->speed *= two / both;
}

void Blows::ExchangeBlows(AnimationController& first, AnimationController& second) {
    auto isDue = [](const AnimationController& fighter) {
        return fighter.IsInOffense() && fighter.CanStrike() && fighter.blows.HasReachedHitFrame();
    };
    if (isDue(first) && isDue(second)) {
        for (AnimationController* fighter : {&first, &second}) {
            fighter->blows.strikingState = fighter->state;
            fighter->blows.CheckForHitFrame();
        }
        first.blows.DealBlow();
        second.blows.DealBlow();
        first.blows.strikingState = second.blows.strikingState = CharacterState::None;
        return RecoverTogether(first, second);
    }
    first.blows.StrikeIfDue();
    second.blows.StrikeIfDue();
    MeetAtOnce(first, second);
}

// Makes a guard breaker slow, and shows a warning, so that the opponent has time to leap back or to attack first.
void Blows::AnnounceGuardBreaker() const {
    if (!me.IsInOffense() || CollisionController::CanGuardStop(me.state)) return;
    if (me.IsEnabled())
        me.mechanimanimState->speed = std::min(me.mechanimanimState->speed, me.HitFrameTime() / GuardBreakerTakes);
    std::string word = Localize("k_INGAME_UNBLOCKABLE");
    if (!me.IsUserRobot() && Other() && Other()->MayBeginSoon(LatestLeap))
        word += "\n" + ControlText(HasRoomToLeap(*Other()) ? "k_INGAME_LEAP" : "k_INGAME_STRIKE_FIRST");
    Notice::OnWordEvent(me.IsUserRobot() ? 1 : 2, word, !me.IsUserRobot());
}

void Blows::HoldBack() {
    isHeldBack = true;
    me.mechanimanimState->speed = CrouchSpeed;
}
void Blows::LetGo(float charged) {
    isHeldBack = false, charge = charged;
    me.mechanimanimState->speed = RiseSpeed;
    landsAt = Time::Now() + JumpTakes;
    if (!me.IsUserRobot()) Notice::OnAlarmEvent(2, Localize("k_INGAME_JUMPS") + "\n" + ControlText("k_INGAME_LEAP"));
}

// Once the robot has stood up for a delayed guard breaker, sets the clip's speed so that the attack hits at `landsAt`.
void Blows::StepJump() {
    float now = me.myMoveSet->GetCurrentAnimationTime();
    if (charge == 0 || landsAt == 0 || now < StandsAt) return;
    me.mechanimanimState->speed = (me.HitFrameTime() - now) / float(std::exchange(landsAt, 0) - Time::Now());
}

void Blows::DealBlow() {
    const CharacterState move = BlowState();
    const bool isCounter = Other() && Other()->IsInHPAttack();
    if (me.state == move && me.IsInOffense()) {
        me.mechanimanimState->speed = me.mechanimanimState->baseSpeed;
        // Removes the warning of a guard breaker.
        if (!CollisionController::CanGuardStop(move)) Notice::OnWordOverEvent(me.playerNum);
    }
    const bool isInReach = IsInReach(move), hasMet = isInReach && Other()->blows.ReactTo(move);
    if (hasMet && Other()->IsInReactionToBlow()) Hurt(move);
    if (hasMet) LandHit(move, isCounter);
    else if (me.IsUserRobot() && States::IsOffensive(move)) SayWhyMissed(isInReach);
    if (me.observer) me.observer->OnHitFrame(&me);
    if (Other() && !Other()->IsInAttackReaction()) ReportMiss(move);
    // A robot whose delayed guard breaker misses isn't open. Otherwise, its opponent would do nothing but wait for such
    // a miss.
    bool isOpened = !hasMet && me.IsInHPAttack() && charge == 0;
    if (isOpened && Other() && !Other()->IsInReaction()) StandOpen(move);
}

bool Blows::IsInReach(CharacterState move) {
    return Other() && me.footing.IsOpponentInRange(move) && me.footing.IsOpponentSufficientlyAligned();
}

CharacterState Blows::CollisionDetection() const {
    const Blows& others = Other()->blows;
    if (others.charge > 0 && Other()->footing.hasOpponentLeaptBack && !me.IsInOffense()) return CharacterState::None;
    CharacterState blow = others.BlowState(), reaction = CollisionController::GetReactionState(blow, me.state);
    bool isGuarded = States::IsAttackReaction(reaction) && HasGuardUp();
    return isGuarded ? CollisionController::GetReactionState(blow, CharacterState::UpperBlock) : reaction;
}

// Shows how this robot takes the opponent's attack. Returns false if the attack goes past it.
bool Blows::ReactTo(CharacterState attack) {
    if (Endure(attack)) return true;
    CharacterState reaction = CollisionDetection();
    if (reaction == CharacterState::None || !me.SetStateDirectly(reaction, 0.1f)) return false;
    if (!me.IsInReactionToBlow()) me.TellObserver();  // otherwise `Hurt` tells the AI
    if (me.IsInAttackReaction() && ++hitsInARow == MaxComboHits) me.footing.dashBackRate *= LastHitPushFactor;
    turbosTaken += me.state == CharacterState::PowerfulTurboReaction;
    return true;
}

// An attack that a guard could stop doesn't stop a braced robot, but costs it health.
bool Blows::Endure(CharacterState attack) {
    if (!isBraced || !States::IsOffensive(attack) || !CollisionController::CanGuardStop(attack)) return false;
    if (auto* events = me.Get<AnimationEvents>()) events->PlayNormalVfxOnSelf("block_spark_2|MiddleBody");
    Blow blow = Other()->blows.OfStrength(attack, Other()->Info(attack)->damageVal * BracedDamageShare);
    blow.isGuarded = true;
    me.m_HealthManager->DamageMe(blow);
    if (!me.IsUserRobot()) Notice::OnUpdateMoveEvent(1, Localize("endured_text"), MessageSeconds);
    return !me.IsCharacterDead();
}

void Blows::Hurt(CharacterState move) {
    const Blow blow = WorkOut(move);
    GainEnergy(blow);
    blow.victim.m_HealthManager->DamageMe(blow);
    if (blow.isGuarded) StopAtGuard(move);
    else ReportHit(move), blow.victim.blows.SeeFirstHit();
    blow.victim.TellObserver();
}

Blow Blows::WorkOut(CharacterState move) const {
    const Blows& other = Other()->blows;
    const AnimationInfo& attack = *me.Info(move);
    const bool isGuarded = Other()->IsInBlockReaction();
    float share = other.ComboDamageFactor() * (other.wasVulnerable ? OpenDamageFactor : 1);
    if (charge > 0) share *= charge;
    Blow blow = OfStrength(move, isGuarded ? attack.blockDamageVal : attack.damageVal * share);
    blow.isGuarded = isGuarded;
    return blow;
}

Blow Blows::OfStrength(CharacterState move, float strength) const {
    Blow blow(me, strength * me.m_ContenderRef->EnhancementOfBlow(move));
    blow.move = move;
    return blow;
}

void Blows::SayWhyMissed(bool isInReach) const {
    if (!Other()) return;
    const AnimationController& other = *Other();
    bool isGone = other.IsInDodge() || other.state == CharacterState::DashBackward;
    Notice::OnUpdateMoveEvent(1,
                              Localize(isGone      ? "heavy_dodged_text"
                                       : isInReach ? "heavy_early_text"
                                                   : "heavy_short_text"),
                              MessageSeconds);
}

void Blows::ReportHit(CharacterState blow) {
    if (States::IsLightAttack(blow)) me.abilities.RaiseTrigger(Trigger::LIGHT_ATTACK_SUCCESS);
    if (States::IsHeavyAttack(blow)) me.abilities.RaiseTrigger(Trigger::HEAVY_ATTACK_SUCCESS);
    if (States::IsOffensive(blow)) me.abilities.RaiseTrigger(Trigger::TAP_SWIPE_SUCCESS);
    if (blow == CharacterState::RightPunch) me.abilities.RaiseTrigger(Trigger::CROSS_SUCCESS);
    if (blow == CharacterState::LeftPunch) me.abilities.RaiseTrigger(Trigger::JAB_SUCCESS);
}
void Blows::ReportMiss(CharacterState blow) {
    if (States::IsLightAttack(blow)) me.abilities.RaiseTrigger(Trigger::LIGHT_ATTACK_MISS);
    if (States::IsHeavyAttack(blow)) me.abilities.RaiseTrigger(Trigger::HEAVY_ATTACK_MISS);
    if (blow == CharacterState::RightPunch) me.abilities.RaiseTrigger(Trigger::CROSS_MISS);
    if (blow == CharacterState::LeftPunch) me.abilities.RaiseTrigger(Trigger::JAB_MISS);
}

void Blows::StopInBlow(float seconds) {
    for (AnimationController* fighter : {&me, Other().Get()})
        if (fighter) fighter->blows.hitStop = seconds;
}

// `isCounter`: the victim was in a heavy attack, so both robots stand still for longer.
void Blows::LandHit(CharacterState move, bool isCounter) {
    AnimationController& victim = *Other();
    if (const AnimationInfo* blow = me.Info(move))
        StopInBlow(blow->hitStopTime * (victim.IsInBlockReaction() ? BlockedStopShare
                                        : isCounter                ? CounterStopShare
                                                                   : 1));
    victim.myMoveSet->clips.Advance(1e-4f);  // starts the effects and sounds of the hit before both robots stand still
    CheckHitSuccess(move);
    if (!victim.IsInBlockReaction()) CountCombo();
    victim.ending.ShowIfBeaten();
    hasLanded = me.state == move && victim.IsInAttackReaction();
    if (me.IsUserRobot()) {
        victim.T2T_Hands_Up_CurrentHitCounter = 0;
        ++NoOfSucessfullHit;
    }
    me.m_eCharacterMoveSequenceList.push_back(move);
    if (int(me.m_eCharacterMoveSequenceList.size()) >= GameVariables::Instance().m_GameVOData.T2T_Combo_count)
        me.PlayCommentry(eCommentryTriggerConditions::T2T_Combo);
    me.abilities.RaiseTrigger(Trigger::HIT_SUCCESS);
}

void Blows::CheckHitSuccess(CharacterState move) {
    if (!States::IsOffensive(move) || Other()->IsInBlock()) return;
    if (me.state == move)
        me.footing.dashBackRate =
            // An attack that has landed doesn't push its attacker back.
            std::min(me.footing.dashBackRate, 0.0f);
    if (++hitSuccessCount >= maxHitSuccess) hitSuccessSince = 0;
}

void Blows::CountCombo() {
    AnimationController& victim = *Other();
    victim.blows.comboCounter = 0;
    ++comboCounter;
    const AnimationController &player = me.IsUserRobot() ? me : victim, &other = me.IsUserRobot() ? victim : me;
    Notice::OnUpdateComboEvent(player.blows.comboCounter, other.blows.comboCounter);
    if (comboCounter % 10 == 0) me.abilities.RaiseTrigger(Trigger::COMBO_NUMBER);
    if (!me.IsUserRobot()) {
        me.PlayCommentry(eCommentryTriggerConditions::T2T_Hands_Up);
        victim.m_eT2TWeakNessCharacterMoveSequenceList.clear();
        return;
    }
    if (GuidedFight::IsSecond()) me.PlayCommentry(eCommentryTriggerConditions::T2T_FTUE_COMBO_SUCESS);
    me.PlayCommentry(eCommentryTriggerConditions::T2T_Weakness);
}

void Blows::IncrementMyComboCount() {
    if (comboCounter < MaxComboMoves) ++comboCounter;
    if (Other()) Other()->blows.comboCounter = 0;
}
void Blows::CheckForComboHit() const {
    bool isCounted = me.IsEnabled();  // ring fights count and show combos themselves
    if (comboCounter >= 2 && isCounted)
        Notice::OnUpdateComboEvent(me.IsUserRobot() ? comboCounter : 0, me.IsUserRobot() ? 0 : comboCounter);
}

// The robot can't act for a while after its attack was guarded, or its heavy attack has missed.
void Blows::StandOpen(CharacterState move) {
    if (me.state == move && me.IsInOffense()) StandOpen(me.IsInHPAttack() ? HeavyOpenSeconds : OpenSeconds);
}

void Blows::StandOpen(float seconds) {
    isOpen = true;
    me.mechanimanimState->speed *= std::min(1.0f, std::max(me.SecondsUntilReady(), 0.05f) / seconds);
    doubleDamageUntil = Time::Now() + me.SecondsUntilReady();
    isOpenUnannounced = Other() && !Other()->IsDown() && !Other()->m_isInStunAnim;
}

// Shows OPEN! as soon as the opponent can nearly act again, but early enough to read it.
void Blows::AnnounceOpen() {
    if (!isOpenUnannounced || !IsOpen() || !Other()) return;
    float seconds = me.SecondsUntilReady() - (me.IsUserRobot() ? PlayerOpenEndsEarly : OpenMessageEndsEarly);
    if (seconds > OpenMessageLasts && Other()->IsInReaction() && !Other()->MayBeginSoon()) return;
    isOpenUnannounced = false;
    answerableUntil = Time::Now() + seconds;
    // If the player's robot is open, the message lasts until it can guard again.
    if (me.IsUserRobot()) return Notice::OnOpenEvent(1, me.SecondsUntilReady() + hitStop);
    doubleDamageUntil = answerableUntil;
    Other()->specials.knowsOpening |= Other()->battleGauge->IsInSpecial();
    Notice::OnOpenEvent(2, seconds);
}

// An attack on this open robot lands in time if it is in reach and begins until `answerableUntil`. That is true even
// for a slow attack, but not for a guard breaker.
void Blows::AwaitAnswer() {
    const AnimationController& other = *Other();
    float left = me.SecondsUntilReady(), needed = other.SecondsUntilHit() + 2 * Time::FrameSeconds;
    if (other.blows.endsCombo && left < needed && left > needed / 2) me.mechanimanimState->speed *= left / needed;
    bool isInTime = IsOpen() && Time::Now() <= answerableUntil && other.footing.WillReach() &&
                    CollisionController::CanGuardStop(other.state);
    if (!isInTime) return;
    if (needed > left) me.mechanimanimState->speed *= left / needed;
    float lasts = std::max(left, needed);
    doubleDamageUntil = Time::Now() + lasts;
    if (me.IsUserRobot()) Notice::OnOpenEvent(1, lasts);
    else Notice::OnAdviceEvent(2, Localize("k_INGAME_OPEN"), lasts);
}

void Blows::StopAtGuard(CharacterState move) {
    Other()->abilities.RaiseTrigger(Trigger::BLOCK_SUCCESS);
    Other()->abilities.RaiseTrigger(Trigger::ALL);
    StandOpen(move);
    // Forgets an attack that was pressed earlier, because it would surprise the player now.
    me.SetBufferedState(CharacterState::None);
    Other()->PlayCommentry(eCommentryTriggerConditions::ActionBlocked);
}

bool Blows::MayFlowOn() const { return me.IsInLPAttack() && MayFlowIntoSpecial(); }
bool Blows::MayFlowIntoSpecial() const { return MayContinueAfter(MaxComboHits - 1); }
bool Blows::MayFlowInto(CharacterState blow) const {
    if (!States::IsHeavyAttack(blow)) return States::IsOffensive(blow) && MayFlowOn();
    return me.IsInLPAttack() && MayContinueAfter(MaxComboHits);
}
bool Blows::MayContinueAfter(int mostHits) const {
    return hasLanded && !IsStoppedByBlow() && Other()->blows.hitsInARow <= mostHits &&
           me.myMoveSet->GetCurrentAnimationTime() >= me.HitFrameTime() + ComboDelay;
}

float Blows::ComboDamageFactor() const {
    return 1 - DamageLostPerHit * float(std::clamp(hitsInARow, 1, MaxComboHits) - 1);
}

void Blows::SeeFirstHit() {
    if (std::exchange(m_isFirstHitDone, true)) return;
    Notice::OnUpdateMoveEvent(me.IsUserRobot() ? 2 : 1, Localize("first_attack_text"), MessageSeconds);
    if (!me.IsUserRobot() && !GuidedFight::IsSecond()) me.PlayCommentry(eCommentryTriggerConditions::First_Attack);
}

void Blows::GainEnergy(const Blow& blow) {
    const float points = me.Info(blow.move)->bgp;
    if (blow.isGuarded) me.battleGauge->IncreamentBattleGaugeOnOpponentBlockingAttack(points);
    else me.battleGauge->IncreamentBattleGaugeOnAttack(points);
}

// If both robots hit each other at the same moment, neither was countered.
void Blows::BeCountered(CharacterState reaction) {
    bool isMutual =
        strikingState != CharacterState::None && Other() && Other()->blows.strikingState != CharacterState::None;
    if (isMutual) return;
    bool isBySpecial = States::IsSpecialReaction(reaction);
    if (!isOpen)
        Notice::OnUpdateMoveEvent(me.IsUserRobot() ? 2 : 1,
                                  Localize(isBySpecial ? "special_counter_hit_text" : "counter_hit_text"),
                                  MessageSeconds);
    if (isBySpecial) {
        if (me.IsInHPAttack() || IsInLPFarAttack(me.state))
            me.PlayCommentry(eCommentryTriggerConditions::T2T_Out_of_Nowhere);
        return;
    }
    if (Other())
        Other()->abilities.RaiseTrigger(me.IsInHPAttack() ? Trigger::HEAVY_COUNTER_HIT : Trigger::LIGHT_COUNTER_HIT);
    me.PlayCommentry(eCommentryTriggerConditions::CounterHit);
}
