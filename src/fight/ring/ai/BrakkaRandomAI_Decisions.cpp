#include <cmath>

#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "robots/CharacterDetails.h"

using Info = OpponentBalanceInfo;
using Situation = eAiCustEnum;

namespace {

// Seconds without a move, after which the player counts as doing nothing. Fewer for a player who rarely attacks.
constexpr double LetAlone = 1.2;
// Factor for the time between two decisions if the AI is behind.
constexpr float ComesForwardEasy = 0.6f, ComesForwardHard = 0.2f;
constexpr float StaysUp = 0.3f;  // seconds by which the AI prolongs its guard while it expects a card
constexpr float WaitsForHim = 0.9f;
constexpr float Overlooks = 0.8f;  // chance to overlook a charge at the AI's guard
// Share of these charges that the AI minds after all if the player does little else, and if a pattern foretells them.
constexpr float Learns = 0.6f, Foretells = 1.5f;
constexpr float LeastMinded = 0.2f;  // the same share for any player who repeats a pattern, at least
constexpr int DISTANCE_CLOSE = 19, DISTANCE_MEDIUM = 39;  // percent of the greatest distance

bool IsOpportunity(Situation situation) {
    return situation == Situation::BlockSuccessEnder || situation == Situation::HitSuccess ||
           situation == Situation::OppStun || situation == Situation::BlockSuccessSpecial;
}

eMoveType GetPreferredMoveType(ePreferredMove move) {
    switch (move) {
        case ePreferredMove::STRIKE:
            return eMoveType::SWIPE;
        case ePreferredMove::CHARGE:
            return eMoveType::CHARGE;
        case ePreferredMove::SPECIAL:
        case ePreferredMove::SIGNATURE:
            return eMoveType::SPECIAL_MOVE;
        default:
            return eMoveType::MAX;
    }
}

eMoveType MoveOf(eAbilityTriggerType trigger) {
    using T = eAbilityTriggerType;
    switch (trigger) {
        case T::TAP_SWIPE_SUCCESS:
        case T::LIGHT_ATTACK_SUCCESS:
        case T::JAB_SUCCESS:
        case T::CROSS_SUCCESS:
            return eMoveType::TAP;
        case T::HEAVY_ATTACK_SUCCESS:
            return eMoveType::SWIPE;
        case T::CHARGE_SUCESS:
        case T::INIT_CHARGE:
            return eMoveType::CHARGE;
        case T::SPECIAL_SUCCESS:
        case T::SHARED_SP_SUCCESS:
        case T::SIGNATURE_SUCCESS:
        case T::SUPER_SUCCESS:
            return eMoveType::SPECIAL_MOVE;
        case T::BLOCK_SUCCESS:
        case T::PARRY_SUCCESS:
            return eMoveType::BLOCK;
        case T::TAUNT_SUCCESS:
            return eMoveType::TAUNT;
        default:
            return eMoveType::MAX;
    }
}
eMoveType MoveThatTriggers(const Contender& robot, bool isOthers) {
    for (const auto& [id, ability] : robot.m_MyAbilities)
        if (eMoveType move = MoveOf(ability->m_eTriggerType);
            ability->m_triggerOnOppSuccess == isOthers && move != eMoveType::MAX)
            return move;
    return eMoveType::MAX;
}
// MAX if no move triggers an ability of the robot.
eMoveType getMoveTriggerPref(const Contender& robot) { return MoveThatTriggers(robot, false); }
eMoveType getMoveTriggerPrefOpp(const Contender& robot) { return MoveThatTriggers(robot, true); }

}  // namespace

void BrakkaRandomAI::TakeDecision() {
    m_decisionTime =
        Mix(&Info::m_decisionFrequencyEasy, &Info::m_decisionFrequencyHard) +
        chance_.Range(0.0f, Mix(&Info::m_decisionFrequencyVarianceEasy, &Info::m_decisionFrequencyVarianceHard));
    if (eyes_.Seen().role == eRingRole::Guarding) m_decisionTime *= 0.3f;  // a player who guards waits for the AI
    if (IsBehind()) m_decisionTime *= std::lerp(ComesForwardEasy, ComesForwardHard, difficulty_);
    if (const int mate = ShouldTag(); mate >= 0) return RingMatch::Current()->ChangeRobot(*own_, mate);
    if (!IsLetAlone() && FearsCard()) return SetBlock(false);
    int distance = own_->NormalizedDistance();
    AttemptDecisionForCustomType(distance <= DISTANCE_CLOSE    ? Situation::CloseRange
                                 : distance <= DISTANCE_MEDIUM ? Situation::MediumRange
                                                               : Situation::FarRange,
                                 0);
}

void BrakkaRandomAI::AttemptDecisionForCustomType(Situation situation, float delay) {
    bool isByItself = situation <= Situation::FarRange;
    const OpponentEyes::Look& other = eyes_.Seen();
    if (isByItself && other.isWindingUp) return;
    bool mayWait = isByItself ? !IsLetAlone() : !IsOpportunity(situation);
    if (mayWait && chance_.Chance(WaitsForHim * Waits())) return Plan(eMoveType::BLOCK, delay);
    auto draw = [&] {
        return isByItself && other.role == eRingRole::Guarding
                   ? m_weightMatrix.GetMoveByHash(eMoveType::BLOCK, false, chance_)
                   : m_WtMat.GetMoveByHash(situation, chance_);
    };
    eMoveType move = draw();
    for (int again = 3; again > 0 && !IsWorth(move); --again) move = draw();
    // If the player will probably charge now, the AI plans no slow move, because that would come too late.
    bool isSlow = move == eMoveType::CHARGE || move == eMoveType::TAUNT;
    if (isSlow && chance_.Chance(Mastery() * habits_.Worth(eMoveType::TAP, awake_))) return;
    // A player who mostly guards waits for an attack, to answer it with a card. The AI charges instead.
    bool isAwaited = (move == eMoveType::TAP || move == eMoveType::SWIPE) && payable_ + isNearlyLit_ > 0;
    if (isAwaited && chance_.Chance(Mastery() * (1 - habits_.Attacks()))) move = eMoveType::CHARGE;
    eMoveType feeds = getMoveTriggerPrefOpp(*own_->Other().Robot().ContenderRef());
    if (move == feeds && chance_.Chance(m_balanceInfo.m_abilityDecisionPercent)) move = draw();
    if (isByItself && IsLetAlone() && (move == eMoveType::IDLE || move == eMoveType::BLOCK)) move = eMoveType::TAP;
    bool isForCard =
        situation == Situation::CloseRange || situation == Situation::HitBlocked || IsOpportunity(situation);
    Plan(isForCard && WantsCard() ? eMoveType::SPECIAL_MOVE : Preferred(move, situation), delay);
}

bool BrakkaRandomAI::IsLetAlone() const {
    bool isDue = foreseen_ != eMoveType::MAX && awake_ >= awaitsFrom_;
    double since = LetAlone * double(habits_.Attacks());
    return seenRole_ == eRingRole::Free && Time::Now() - changedAt_ > since && !isDue;
}

bool BrakkaRandomAI::IsBehind() const {
    const RingKind& kind = RingMatch::Current()->Kind();
    return (kind.clock || kind.hasLadder) && own_->Health() < own_->Other().Health();
}

// Whether the AI is on guard against a card. The energy gauge shows everybody when the player's most expensive card is
// ready.
bool BrakkaRandomAI::FearsCard() {
    if (chance_.Chance(ExpectsCard())) return true;
    const Card* dearest = own_->Other().CardOf(eButton::MOVE_1);
    return dearest && own_->Other().CanPay(*dearest) &&
           chance_.Chance(RingTuning::Now().caution * Mastery() * (1 - Lurks()));
}

// Neither a guard nor a taunt helps against a charge, and a charge of the AI's own would come too late.
bool BrakkaRandomAI::IsWorth(eMoveType move) {
    bool yieldsToCharge = move == eMoveType::BLOCK || move == eMoveType::TAUNT || move == eMoveType::CHARGE;
    if (yieldsToCharge && chance_.Chance(ExpectsCharge())) return false;
    // Avoids an attack that would give the player the energy for a card if it were guarded.
    bool isBlow = move == eMoveType::TAP || move == eMoveType::SWIPE;
    if (isBlow && isNearlyLit_ && chance_.Chance(Restlessness())) return false;
    return chance_.Chance(1 - Attention() * (1 - habits_.Worth(move, awake_)) / 2);
}

// Sometimes replaces the move by the robot's favourite, or by one that suits an ability.
eMoveType BrakkaRandomAI::Preferred(eMoveType move, Situation situation) {
    eMoveType other = eMoveType::MAX;
    bool isChoice =
        situation == Situation::CloseRange || situation == Situation::MediumRange || situation == Situation::HitBlocked;
    if (isChoice && chance_.Chance(m_balanceInfo.m_abilityDecisionPercent)) {
        const Contender& robot = *own_->Robot().ContenderRef();
        other = GetPreferredMoveType(robot.robot->m_PreferredMove);
        if (other == eMoveType::MAX) other = getMoveTriggerPref(robot);
    }
    if (IsOpportunity(situation) && chance_.Chance(m_balanceInfo.m_abilityOpportunityPercent)) {
        other = AbilityMove();
        if (other == eMoveType::MAX) other = getMoveTriggerPref(*own_->Robot().ContenderRef());
    }
    bool isInVain = other == eMoveType::SPECIAL_MOVE && getSpecialMove() == eButton::MAX;
    return other == eMoveType::MAX || move == eMoveType::IDLE || isInVain ? move : other;
}

void BrakkaRandomAI::ExecuteDecision(eMoveType move) {
    if (AwaitsAttack() && (move == eMoveType::CHARGE || move == eMoveType::TAUNT)) move = eMoveType::BLOCK;
    bool isAtEdge = own_->IsOnArenaEdge(), isGrip = move == eMoveType::CHARGE || move == eMoveType::SPECIAL_MOVE;
    bool isBlow = move == eMoveType::TAP || move == eMoveType::SWIPE;
    if (eyes_.Seen().role >= eRingRole::Down) {  // a robot on the floor can't be hit
        if (isBlow) return own_->Walk();
        if (isGrip && chance_.Chance(Mastery())) return;
        if (move == eMoveType::BLOCK && chance_.Chance(Lurks())) return;
    }
    if (move != eMoveType::BLOCK && chance_.Chance(ExpectsCharge())) own_->Release(eButton::BLOCK);
    // A player who never lowers the guard only waits for an attack. If the AI didn't charge, both would wait for ever.
    const ControlsScript& other = own_->Other();
    bool isVain = move == eMoveType::TAUNT ? IsCharged() : move != eMoveType::CHARGE;
    eRingRole seen = eyes_.Seen().role;
    bool isAttacking = seen == eRingRole::Striking || seen == eRingRole::Gripping;
    bool waits = other.Role() <= eRingRole::Guarding && !isAttacking;
    if (isVain && waits && !other.LooksOpen() && chance_.Chance(Lurks())) return SetCharge();
    switch (move) {
        case eMoveType::BLOCK:
            return SetBlock(false);
        case eMoveType::DASH_BACKWARD:
            return isAtEdge ? SetBlock(false) : own_->Press(eButton::DASH_BACK);
        case eMoveType::TAUNT:
            if (!isAtEdge || own_->NormalizedDistance() >= DISTANCE_MEDIUM) own_->Press(eButton::TAUNT);
            return;
        case eMoveType::SPECIAL_MOVE:
        case eMoveType::SIGNATURE:
        case eMoveType::SUPER:
            return SpecialMoveCombo();
        case eMoveType::CHARGE:
            return SetCharge();
        case eMoveType::TAP:
            return own_->Press(eButton::TAP);
        case eMoveType::SWIPE:
            return own_->Press(eButton::RIGHT_SWIPE);
        case eMoveType::DASH_FOWARD:
        case eMoveType::DASH_FORWARD_FAR:
        case eMoveType::SWIPE_FAR:
            return own_->Press(eButton::DASH_FORWARD_FAR);
        default:
            return;
    }
}

void BrakkaRandomAI::SetBlock(bool isParry) {
    own_->Guard(isParry);
    // The time varies, because a player with good timing could strike each time that the guard comes down otherwise.
    blockFor_ = Mix(&Info::m_blockHoldTimeEasy, &Info::m_blockHoldTimeHard) * chance_.Range(0.85f, 1.15f);
}

// The AI mostly overlooks a charge at its guard, because the game tells the player that a charge goes through a guard.
bool BrakkaRandomAI::IsCaught() {
    const ControlsScript& other = own_->Other();
    bool mayCome = other.IsDrawnBack(), isComing = other.Role() == eRingRole::Gripping && other.Playing().IsCharge();
    if (!(mayCome || isComing) || own_->Role() != eRingRole::Guarding) return isCaught_ = false;
    int charge = other.Blows() + mayCome;
    if (charge_ == charge) return isCaught_;
    if (isComing || own_->StandsInGuard()) charge_ = charge;
    if (!own_->StandsInGuard()) return false;
    // The AI overlooks fewer charges of a player who does little else, or whose pattern continues with one.
    float foresees = std::min(Foretells * pattern_.Sure() * habits_.Share(eMoveType::CHARGE), 1.0f);
    if (KnowsPattern()) foresees = std::max(foresees, LeastMinded);
    float minds = std::max(Learns * habits_.Insists(eMoveType::CHARGE), foresees);
    return isCaught_ = chance_.Chance(Overlooks * (1 - minds));
}

// A parry is a guard raised just before the blow lands.
void BrakkaRandomAI::StepBlock() {
    float landsIn = float(eyes_.Seen().lands - Time::Now());
    if (waitsToParry_ && landsIn <= ControlsScript::GuardRises + RingMatch::Current()->ParryTime(false) * 0.8f) {
        waitsToParry_ = false;
        if (landsIn > 0) SetBlock(true);
    }
    if (AwaitsAttack()) return;
    // If both robots guard, they must not wait for each other for ever.
    double patience = std::lerp(1.5, 0.6, double(Lurks()));
    bool isWaitedFor =
        seenRole_ == eRingRole::Guarding && Time::Now() - changedAt_ > patience && Time::Now() > guessesTill_;
    if (blockFor_ > 0 && (IsLetAlone() || isWaitedFor)) blockFor_ = Time::Delta();
    if (blockFor_ <= 0 || (blockFor_ -= Time::Delta()) > 0) return;
    if (!isWaitedFor && chance_.Chance(ExpectsCard())) blockFor_ = StaysUp;
    else own_->Release(eButton::BLOCK);
}
