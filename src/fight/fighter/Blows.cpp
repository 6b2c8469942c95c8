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
#include "fight/fighter/CollisionController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

using Trigger = eAbilityTriggerType;
using Notice = PanelGameNotificationEvents;

namespace {
// After a blow that was guarded, or a heavy one into the air; after those there is time for a heavy answer.
constexpr float OpenSeconds = 0.6f, HeavyOpenSeconds = 0.85f;
constexpr float TogetherWithin = 0.075f, MeetsWithin = 0.15f;  // seconds between two blows, and before the first
constexpr float AnswerTakes = 0.2f;                            // the word goes so many seconds before the end of that
constexpr float OpenIsRead = 0.4f;                             // at least
constexpr float Raised = 0.7f;                                 // seconds, of a blow that no guard stops
constexpr float Creeps = 0.03f, Jumps = 0.7f;                  // one that is held back; and seconds, once it isn't
constexpr float Rises = 2, IsUp = 0.42f;                       // how fast it does first, and to where of its clip
constexpr float LeapsWithin = 0.4f;                            // seconds: later he would be hit all the same
constexpr float UnguardedDamage = 2;  // to a robot that stands open, or is in the middle of a heavy blow
constexpr float EnduredShare = 0.5f;  // of what a blow does to who is braced for it
constexpr float BlockedStopShare = 0.6f, CounterStopShare = 1.35f;
constexpr int MostHitsInARow = 3;  // the last of them throws the victim back; a heavy one may still follow
constexpr float FlowDelay = 0.01f, ThrownFurther = 3, LostInARow = 0.25f;  // each of them does less damage
constexpr std::int16_t MaxComboMoves = 5;

// The player, with the ropes behind him.
bool HasRoomToLeap(const AnimationController& robot) {
    constexpr float LeavesBehind = 2.6f;  // metres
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

// As long as the screen says so; and in the middle of a heavy blow, unless it is one for who only waits.
bool Blows::IsUnguarded() const {
    if (me.state == CharacterState::Stun) return true;
    return IsOpen() ? Time::Now() <= paysTill : me.IsInHPAttack() && !isHeldBack && charge == 0;
}

// His guard comes up just before such an answer lands.
bool Blows::MayGuardOpen() const {
    constexpr float rises = 0.1f;  // seconds
    const AnimationController* other = Other().Get();
    float left = other && other->IsInOffense() ? other->SecondsUntilHit() : 0;
    return IsOpen() && left > 0 && left < rises && other->blows.leavesGuard;
}

bool Blows::IsStillCrossed() const {
    return Time::Now() < guardsTill && !me.IsInOffense() && !me.IsInReaction() && !me.IsInSpecialMoveFail() &&
           !me.IsDashing();
}

bool Blows::HasGuardUp() const {
    if (me.IsInBlock() || me.IsInBlockReaction()) return true;  // the blow has waited for it
    return IsStillCrossed() && (me.IsUserRobot() || guardSeen >= GuardRises);
}

void Blows::StepGuard() {
    if (me.IsInBlock() || me.IsInBlockReaction()) guardSeen += Time::Delta();
    else if (!IsStillCrossed()) guardSeen = 0;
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
    PerfectKO = FlawLessVictory = false;  // only who needs no second round has won so
}

// --- The moment of the hit. Two blows that would land within a few frames of each other land together: nobody could
// tell which of them was first.

bool Blows::HasReachedHitFrame() const {
    if (!me.mechanimanimState || States::IsStaged(me.state) || me.IsInSpecialMoveBlockReaction()) return false;
    float now = me.myMoveSet->GetCurrentAnimationTime(), hit = me.HitFrameTime();
    bool isFirstStep = prevFrameRenderAnimTime == 0;
    return now > prevFrameRenderAnimTime && now >= hit && (hit > prevFrameRenderAnimTime || isFirstStep);
}

void Blows::MeetAtOnce(AnimationController& first, AnimationController& second) {
    for (const AnimationController* fighter : {&first, &second})
        if (!CollisionController::CanGuardStop(fighter->state)) return;  // who is quicker stops it
    auto left = [](const AnimationController& fighter) {
        return fighter.IsInOffense() && fighter.footing.WillReach() ? fighter.SecondsUntilHit() : 0;
    };
    float one = left(first), two = left(second), earlier = std::min(one, two);
    float apart = std::abs(one - two);
    if (earlier <= 0 || earlier > MeetsWithin || apart < 1e-4f || apart > TogetherWithin) return;
    float step = Time::Delta(), meets = (std::floor((one + two) / 2 / step) + 0.5f) * step;  // both in the same one
    first.mechanimanimState->speed *= one / meets;
    second.mechanimanimState->speed *= two / meets;
}

// Both are hit, and neither is thrown down: nobody gets the next blow for nothing.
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
        first.blows.strikingState = first.state, second.blows.strikingState = second.state;
        bool isFirstInReach = first.blows.IsBlowInReach(), isSecondInReach = second.blows.IsBlowInReach();
        first.blows.DealBlow(isFirstInReach);
        second.blows.DealBlow(isSecondInReach);
        first.blows.strikingState = second.blows.strikingState = CharacterState::None;
        RecoverTogether(first, second);
        return;
    }
    for (AnimationController* fighter : {&first, &second})
        if (fighter->CanStrike()) fighter->blows.CheckForHitFrame();
    MeetAtOnce(first, second);
}

// Who guards is told in time that he had better leap back or strike first: such a blow is raised slowly.
void Blows::AnnounceGuardBreaker() const {
    if (!me.IsInOffense() || CollisionController::CanGuardStop(me.state)) return;
    if (me.IsEnabled()) me.mechanimanimState->speed = std::min(me.mechanimanimState->speed, me.HitFrameTime() / Raised);
    std::string word = Localize("k_INGAME_UNBLOCKABLE");
    if (!me.IsUserRobot() && Other() && Other()->MayBeginSoon(LeapsWithin))
        word += "\n" + ControlText(HasRoomToLeap(*Other()) ? "k_INGAME_LEAP" : "k_INGAME_STRIKE_FIRST");
    Notice::OnWordEvent(me.IsUserRobot() ? 1 : 2, word, !me.IsUserRobot());
}

void Blows::HoldBack() {
    isHeldBack = true;
    me.mechanimanimState->speed = Creeps;
}
void Blows::LetGo(float charged) {
    isHeldBack = false, charge = charged;
    me.mechanimanimState->speed = Rises;
    landsAt = Time::Now() + Jumps;
    // So late a leap leaves it behind also before the ropes.
    if (!me.IsUserRobot()) Notice::OnAlarmEvent(2, Localize("k_INGAME_JUMPS") + "\n" + ControlText("k_INGAME_LEAP"));
}

// Everybody sees it rise, and has time then.
void Blows::StepJump() {
    float now = me.myMoveSet->GetCurrentAnimationTime();
    if (charge == 0 || landsAt == 0 || now < IsUp) return;
    me.mechanimanimState->speed = (me.HitFrameTime() - now) / float(std::exchange(landsAt, 0) - Time::Now());
}

// It glances off, as from a guard.
bool Blows::Endure(CharacterState blow) {
    if (!isBraced || !States::IsOffensive(blow) || !CollisionController::CanGuardStop(blow)) return false;
    if (auto* events = me.Get<AnimationEvents>()) events->PlayNormalVfxOnSelf("block_spark_2|MiddleBody");
    if (const AnimationInfo* info = Other()->Info(blow)) TakeBlow(info->damageVal * EnduredShare, true);
    if (!me.IsUserRobot()) Notice::OnUpdateMoveEvent(1, Localize("endured_text"), IsTold);
    return !me.IsCharacterDead();
}

void Blows::CheckForHitFrame() {
    if (HasReachedHitFrame()) {
        strikingState = me.state;
        DealBlow(IsBlowInReach());
        strikingState = CharacterState::None;
    } else {
        prevFrameRenderAnimTime = me.animTime = me.myMoveSet->GetCurrentAnimationTime();
    }
}

bool Blows::IsBlowInReach() {
    return Other() && me.footing.IsOpponentInRange(me.state) && me.footing.IsOpponentSufficientlyAligned();
}

void Blows::DealBlow(bool isInReach) {
    bool isStillStriking = me.state == strikingState;
    bool isCounter = Other() && Other()->IsInHPAttack();
    if (!CollisionController::CanGuardStop(me.state)) Notice::OnWordOverEvent(me.IsUserRobot() ? 1 : 2);  // its warning
    if (isStillStriking && me.IsInOffense()) me.mechanimanimState->speed = me.mechanimanimState->baseSpeed;
    bool hasMet = isInReach && Other()->m_tagPlayer->collisionController()->CollisionDetection();
    if (hasMet) LandHit(isCounter);
    else if (me.IsUserRobot() && States::IsOffensive(BlowState())) SayWhyMissed(isInReach);
    if (me.observer) me.observer->OnHitFrame(&me);
    if (Other() && !Other()->IsInAttackReaction()) ReportMiss(BlowState());
    bool isOpened = !hasMet && me.IsInHPAttack() && charge == 0;  // to wait for one that is held back wins nothing
    if (isOpened && Other() && !Other()->IsInReaction()) StandOpen();
    // A robot that was hit meanwhile has begun another clip.
    if (isStillStriking && me.state == strikingState)
        prevFrameRenderAnimTime = me.animTime = me.myMoveSet->GetCurrentAnimationTime();
}

// It may have looked like a touch.
void Blows::SayWhyMissed(bool isInReach) const {
    if (!Other()) return;
    const AnimationController& other = *Other();
    bool isGone = other.IsInDodge() || other.state == CharacterState::DashBackward;
    Notice::OnUpdateMoveEvent(1,
                              Localize(isGone      ? "heavy_dodged_text"
                                       : isInReach ? "heavy_early_text"
                                                   : "heavy_short_text"),
                              IsTold);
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

// Nothing moves for a moment: that is a blow's weight.
void Blows::StopInBlow(float seconds) {
    for (AnimationController* fighter : {&me, Other().Get()})
        if (fighter) fighter->blows.hitStop = seconds;
}

// To stop a heavy blow is worth a longer look.
void Blows::LandHit(bool isCounter) {
    AnimationController& victim = *Other();
    if (const AnimationInfo* blow = me.Info(BlowState()))
        StopInBlow(blow->hitStopTime * (victim.IsInBlockReaction() ? BlockedStopShare
                                        : isCounter                ? CounterStopShare
                                                                   : 1));
    victim.myMoveSet->clips.Advance(1e-4f);  // the blow is heard and seen before all stands still
    CheckHitSuccess();
    if (!victim.IsInBlockReaction()) CountCombo();
    victim.ending.ShowIfBeaten();
    hasLanded = me.state == BlowState() && victim.IsInAttackReaction();
    if (me.IsUserRobot()) {
        victim.T2T_Hands_Up_CurrentHitCounter = 0;
        ++NoOfSucessfullHit;
    }
    me.m_eCharacterMoveSequenceList.push_back(BlowState());
    if (int(me.m_eCharacterMoveSequenceList.size()) >= GameVariables::Instance().m_GameVOData.T2T_Combo_count)
        me.PlayCommentry(eCommentryTriggerConditions::T2T_Combo);
    me.abilities.RaiseTrigger(Trigger::HIT_SUCCESS);
}

// The AI lands only so many hits in a run before it pauses.
void Blows::CheckHitSuccess() {
    if (!States::IsOffensive(BlowState()) || Other()->IsInBlock()) return;
    if (me.state == BlowState())
        me.footing.dashBackRate =
            std::min(me.footing.dashBackRate, 0.0f);  // it goes on; hit itself, it still gives way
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
    bool isCounted = me.IsEnabled();  // else whoever leads it counts on through its special move
    if (comboCounter >= 2 && isCounted)
        Notice::OnUpdateComboEvent(me.IsUserRobot() ? comboCounter : 0, me.IsUserRobot() ? 0 : comboCounter);
}

// --- What a blow costs the one who takes it

void Blows::UpdateHealthAndBGWhenReactionSet() {
    if (!Other()) return;
    if (me.IsInReaction()) me.footing.dashBackRate *= Other()->Feel().Push / me.Feel().Weight;
    if (me.IsInBlockReaction()) TakeBlocked(*Other());
    else if (me.IsInAttackReaction()) TakeHit(*Other());
}

// The arm is thrown aside, or carried on by a heavy blow that met nothing, and comes back late.
void Blows::StandOpen() {
    if (me.state == BlowState() && me.IsInOffense()) StandOpen(me.IsInHPAttack() ? HeavyOpenSeconds : OpenSeconds);
}

void Blows::StandOpen(float seconds) {
    isOpen = true;
    me.mechanimanimState->speed *= std::min(1.0f, std::max(me.SecondsUntilReady(), 0.05f) / seconds);
    paysTill = Time::Now() + me.SecondsUntilReady();
    isOpenUntold = Other() && !Other()->IsDown() && !Other()->m_isInStunAnim;
}

// Once the other one has nearly recovered from what he has guarded, but while there is time to read it.
void Blows::SayOpen() {
    if (!isOpenUntold || !IsOpen() || !Other()) return;
    float seconds = me.SecondsUntilReady() - AnswerTakes;
    if (seconds > OpenIsRead && Other()->IsInReaction() && !Other()->MayBeginSoon()) return;
    isOpenUntold = false;
    answerableTill = Time::Now() + seconds;
    // Over the player's own robot it says that he can't guard yet, and nothing of an answer.
    if (me.IsUserRobot()) return Notice::OnOpenEvent(1, me.SecondsUntilReady() + hitStop);
    paysTill = answerableTill;
    Other()->specials.knowsOpening |= Other()->battleGauge->IsInSpecial();
    Notice::OnOpenEvent(2, seconds);
}

// Who begins it while the word is read is in time, also with a slow one. What no guard stops needs no opening. So is
// the heavy blow that ends a row, unless it comes late.
void Blows::AwaitAnswer() {
    const AnimationController& other = *Other();
    float left = me.SecondsUntilReady(), needed = other.SecondsUntilHit() + 2 * Time::FrameSeconds;
    if (other.blows.endsRow && left < needed && left > needed / 2) me.mechanimanimState->speed *= left / needed;
    bool isInTime = IsOpen() && Time::Now() <= answerableTill && other.footing.WillReach() &&
                    CollisionController::CanGuardStop(other.state);
    if (!isInTime) return;
    if (needed > left) me.mechanimanimState->speed *= left / needed;
    float lasts = std::max(left, needed);
    paysTill = Time::Now() + lasts;
    // The word stays until it lands.
    if (me.IsUserRobot()) Notice::OnOpenEvent(1, lasts);
    else Notice::OnAdviceEvent(2, Localize("k_INGAME_OPEN"), lasts);
}

void Blows::TakeBlow(float damage, bool isBlocked) {
    const AnimationController& attacker = *Other();
    damage *= attacker.m_ContenderRef->EnhancementOfBlow(attacker.blows.BlowState());
    turbosTaken += attacker.blows.BlowState() == CharacterState::PowerfulTurbo;
    me.m_HealthManager->DamageMe(damage, isBlocked, true, false);
}

void Blows::TakeBlocked(AnimationController& attacker) {
    attacker.blows.UpdateBGPNormal();
    if (const AnimationInfo* blow = attacker.Info(attacker.blows.BlowState())) TakeBlow(blow->blockDamageVal, true);
    me.abilities.RaiseTrigger(Trigger::BLOCK_SUCCESS);
    me.abilities.RaiseTrigger(Trigger::ALL);
    attacker.blows.StandOpen();
    attacker.SetBufferedState(CharacterState::None);  // the next blow would come when nobody expects it any more
    FlawLessVictory = false;
    me.PlayCommentry(eCommentryTriggerConditions::ActionBlocked);
}

bool Blows::MayFlowOn() const { return me.IsInLPAttack() && MayFlowIntoSpecial(); }
bool Blows::MayFlowIntoSpecial() const { return GoesOnAfter(MostHitsInARow - 1); }
bool Blows::MayFlowInto(CharacterState blow) const {
    if (!States::IsHeavyAttack(blow)) return States::IsOffensive(blow) && MayFlowOn();
    return me.IsInLPAttack() && GoesOnAfter(MostHitsInARow);
}
bool Blows::GoesOnAfter(int mostHits) const {
    return hasLanded && !IsStoppedByBlow() && Other()->blows.hitsInARow <= mostHits &&
           me.myMoveSet->GetCurrentAnimationTime() >= me.HitFrameTime() + FlowDelay;
}

float Blows::LeftInARow() const { return 1 - LostInARow * float(std::clamp(hitsInARow, 1, MostHitsInARow) - 1); }

void Blows::TakeHit(AnimationController& attacker) {
    if (++hitsInARow == MostHitsInARow) me.footing.dashBackRate *= ThrownFurther;
    PerfectKO = FlawLessVictory = false;
    attacker.blows.UpdateBGPNormal();
    CharacterState blow = attacker.blows.BlowState();
    float share = LeftInARow() * (wasUnguarded ? UnguardedDamage : 1);
    if (attacker.blows.charge > 0) share *= attacker.blows.charge;
    if (const AnimationInfo* info = attacker.Info(blow)) TakeBlow(info->damageVal * share, false);
    attacker.blows.ReportHit(blow);
    SeeFirstHit();
}

void Blows::SeeFirstHit() {
    if (std::exchange(m_isFirstHitDone, true)) return;
    Notice::OnUpdateMoveEvent(me.IsUserRobot() ? 2 : 1, Localize("first_attack_text"), IsTold);
    if (!me.IsUserRobot() && !GuidedFight::IsSecond()) me.PlayCommentry(eCommentryTriggerConditions::First_Attack);
}

void Blows::UpdateBGPNormal() {
    const AnimationInfo* blow = me.Info(BlowState());
    if (!blow || !States::IsOffensive(BlowState())) return;
    if (Other()->IsInBlockReaction()) me.battleGauge->IncreamentBattleGaugeOnOpponentBlockingAttack(blow->bgp);
    else me.battleGauge->IncreamentBattleGaugeOnAttack(blow->bgp);
}

// Hit in the middle of its own attack.
// Who strikes in the same moment is countered as little as the other one.
void Blows::BeCountered(CharacterState reaction) {
    bool isMutual =
        strikingState != CharacterState::None && Other() && Other()->blows.strikingState != CharacterState::None;
    if (isMutual) return;
    bool isBySpecial = States::IsSpecialReaction(reaction);
    if (!isOpen)  // his blow is over then, and everybody has read that
        Notice::OnUpdateMoveEvent(me.IsUserRobot() ? 2 : 1,
                                  Localize(isBySpecial ? "special_counter_hit_text" : "counter_hit_text"), IsTold);
    if (isBySpecial) {
        if (me.IsInHPAttack() || IsInLPFarAttack(me.state))
            me.PlayCommentry(eCommentryTriggerConditions::T2T_Out_of_Nowhere);
        return;
    }
    if (Other())
        Other()->abilities.RaiseTrigger(me.IsInHPAttack() ? Trigger::HEAVY_COUNTER_HIT : Trigger::LIGHT_COUNTER_HIT);
    me.PlayCommentry(eCommentryTriggerConditions::CounterHit);
}
