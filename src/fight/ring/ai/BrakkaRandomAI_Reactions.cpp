#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/ai/BrakkaRandomAI.h"

using Info = OpponentBalanceInfo;
using Situation = eAiCustEnum;

namespace {

// How surely the AI expects a charge from a player who does little else, at difficulty 0 and 100.
constexpr float LearnsEasy = 0.3f, LearnsHard = 0.9f;
constexpr double OffBalance = 0.9;  // seconds after its own guarded attack in which the AI may overlook a card
constexpr int mostBroken = 6;
constexpr float GuardsAfterHit = 0.5f;  // chance that an AI at difficulty 100 guards after it was hit
constexpr float MoreLooks = 4;
constexpr float HeavyAnswer = 0.8f;
constexpr int maxStopped = 3;    // attacks that the player's guard must stop before the AI charges
constexpr int maxBlockHits = 3;  // attacks that the AI must guard and count before it parries the next one
constexpr float Rhythm = 0.05f;  // seconds until the AI makes a move for which it was ready
// Seconds by which a charge is delayed at most, so that the player can't get used to its timing.
constexpr float OffBeat = 0.12f;
constexpr float GetsReady = 0.5f;   // seconds before a foreseen move, when the AI gets ready
constexpr float Patience = 1.2f;    // seconds for which the AI waits for a foreseen move
constexpr float StepsBack = 0.15f;  // seconds until the AI lowers its guard to strike back
constexpr double InTime = 0.05;     // seconds by which an attack may land after a charge and still stop it
constexpr float Comes = 0.25f;      // how much each attack of the player lowers `lurks_`
// Seconds for which the AI waits for the next attack of a player who repeats a pattern.
constexpr double AwaitsPattern = 8;
constexpr double LongestGuard = 2.3;  // seconds; the AI doesn't wait any longer while the player guards
constexpr int InReach = 19;           // percent of the greatest distance

}  // namespace

void BrakkaRandomAI::OnBlow(const RingBlow& blow) {
    if (!own_ || !m_enableAI || m_balanceInfo.m_DEBUG_disableReactionDecisions) return;
    if (RingMatch::Current()->Lesson().IsOn()) return;
    if (blow.striker == own_.Get()) return OnOwnBlow(blow);
    if (std::exchange(isGuessing_, false)) strikesAtArm_ = std::lerp(strikesAtArm_, 1.0f, LearnsGuess);
    if (blow.outcome == eRingOutcome::Landed) {
        if (std::exchange(isCharging_, false)) LearnFromBrokenCharge();
        combo_ = eButton::MAX;
        if (chance_.Chance(GuardsAfterHit * Mastery()) && IsWorth(eMoveType::BLOCK))
            return Plan(eMoveType::BLOCK, Late());
        AttemptDecisionForCustomType(blow.isEnder ? Situation::GotHitEnder : Situation::GotHit, Late());
    } else if (blow.outcome == eRingOutcome::Guarded) {
        TakeDecisionForBlockSuccess(blow);
    } else if (blow.outcome == eRingOutcome::Parried) {
        // A hasty player attacks again at once, so an AI that already attacks goes on with that.
        if (own_->Role() == eRingRole::Striking && chance_.Chance(Haste())) return;
        blockFor_ = StepsBack, foreseen_ = eMoveType::MAX;
        if (WaitsInFeint()) return Plan(AfterFeint(), Rhythm);
        if (chance_.Chance(Attention())) return Plan(StrikesBack(), Late());
        AttemptDecisionForCustomType(Situation::OppStun, Late());
    } else if (blow.isGrip) {  // an AI that has leapt back knows at once that the grab has missed
        if (own_->Role() == eRingRole::Dodging || own_->Role() == eRingRole::Open) return Plan(StrikesBack(), Rhythm);
        AttemptDecisionForCustomType(Situation::OppStun, Late());
    }
}

float BrakkaRandomAI::ExpectsCharge() const {
    return habits_.Insists(eMoveType::CHARGE) * std::lerp(LearnsEasy, LearnsHard, difficulty_);
}

// After a stopped charge, the AI does something else for the next few times.
void BrakkaRandomAI::LearnFromBrokenCharge() { brokenCharges_ = std::min(brokenCharges_ + 3, mostBroken); }

void BrakkaRandomAI::OnOwnBlow(const RingBlow& blow) {
    bool wasCharge = blow.isGrip && std::exchange(isCharging_, false);
    bool wasParried = wasCharge && blow.outcome == eRingOutcome::Parried;
    // The AI goes on charging at a player who never attacks, because nothing would happen otherwise.
    if (wasParried && chance_.Chance(habits_.Attacks())) LearnFromBrokenCharge();
    if (blow.outcome == eRingOutcome::Guarded) {
        offBalanceUntil_ = Time::Now() + OffBalance;
        if (++stopped_ >= maxStopped) return Plan(eMoveType::CHARGE, Late());  // a usual guard doesn't stop a charge
        if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitBlocked, Late());
    }
    if (blow.outcome != eRingOutcome::Landed) return;
    stopSpam = false, blockHits = stopped_ = 0;
    bool wouldBeGuarded = habits_.Worth(eMoveType::TAP, awake_) < -0.6f || chance_.Chance(Lurks());
    if (combo_ != eButton::MAX) Plan(eMoveType::SPECIAL_MOVE, Rhythm);
    else if (chance_.Chance(ExpectsCard())) Plan(eMoveType::BLOCK, Rhythm);
    else if (chance_.Chance(Waits())) Plan(eMoveType::BLOCK, Rhythm);  // the player's next attack is already on its way
    else if (wouldBeGuarded) return;
    else if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitSuccess, Rhythm);
}

// The AI punishes an attack at its feint by a blow, because the player might answer a hold.
eMoveType BrakkaRandomAI::AfterFeint() {
    if (own_->Other().IsBeaten()) combo_ = RingMatch::Current()->Kind().clock ? getSpecialMove() : eButton::CHARGE;
    return eMoveType::SWIPE;
}

eMoveType BrakkaRandomAI::StrikesBack() {
    if (WaitsInFeint()) return AfterFeint();
    if (WantsCard()) return eMoveType::SPECIAL_MOVE;
    float heavy = std::max(HeavyAnswer, Haste()) * (1 - Lurks());  // a lurking player is soon back behind the guard
    return chance_.Chance(heavy) ? eMoveType::SWIPE : eMoveType::TAP;
}

void BrakkaRandomAI::TakeDecisionForBlockSuccess(const RingBlow& blow) {
    bool counts = !blow.isGrip &&
                  chance_.Chance(Mix(&Info::m_percentSpamExploitCounterEasy, &Info::m_percentSpamExploitCounterHard));
    if (counts && ++blockHits >= maxBlockHits) stopSpam = true, blockHits = 0;
    bool isAwaited = foreseen_ == eMoveType::TAP || foreseen_ == eMoveType::SWIPE;
    if (wasForeseen_ || isAwaited || WaitsInFeint() || AwaitsAttack() || chance_.Chance(Waits())) {
        foreseen_ = eMoveType::MAX;
        blockFor_ = Rhythm;
        return Plan(StrikesBack(), Rhythm);
    }
    if (blow.isGrip || blow.isEnder) blockFor_ = StepsBack;
    if (chance_.Chance(Mastery() * (1 - Haste()))) return Plan(StrikesBack(), Late());
    AttemptDecisionForCustomType(blow.isGrip    ? Situation::BlockSuccessSpecial
                                 : blow.isEnder ? Situation::BlockSuccessEnder
                                                : Situation::BlockSuccess,
                                 Late());
}

static bool HasLeaptBack(eRingRole before, eRingRole now) {
    bool couldLeap = before == eRingRole::Free || before == eRingRole::Guarding;
    return before != now && (now == eRingRole::Dodging || (now == eRingRole::Open && couldLeap));
}

void BrakkaRandomAI::WatchMoves() {
    const OpponentEyes::Look& other = eyes_.Seen();
    WatchGauge();
    eRingRole before = std::exchange(seenRole_, other.role);
    if (before != other.role) WatchTime(before, other), WatchFeints(before, other);
    bool isAttacking = other.role == eRingRole::Striking || other.role == eRingRole::Gripping;
    // If the player isn't attacking any more, the new attack was taken back.
    if (std::exchange(seenBlow_, other.blows) != other.blows && isAttacking) {
        if (other.isFirst && before == eRingRole::Striking && other.role == before) habits_.NoteRest(0);
        if (own_->IsFree() && Time::Now() > guessesTill_) lurks_ = std::max(lurks_ - Comes, 0.0f);
        comesWhileHelpless_ = own_->Role() >= eRingRole::Reeling;
        attackBefore_ = attackSeen_;
        if (!IsAnswer(other.move) && Time::Now() > guessesTill_) attackSeen_ = awake_;
        TakeDecisionForCounterMove(other);
        Expect(other.move);
    } else if (comesWhileHelpless_ && own_->IsFree()) {
        comesWhileHelpless_ = false;
        if (other.role == eRingRole::Gripping && other.lands > Time::Now()) TakeDecisionForCounterMove(other);
    } else if (other.role == eRingRole::Taunting && before != other.role) {
        Expect(eMoveType::TAUNT);
        if (m_balanceInfo.m_DEBUG_disableCounterDecisions) return;
        Plan(wasForeseen_ ? eMoveType::TAP : m_weightMatrix.GetMoveByHash(eMoveType::TAUNT, false, chance_), 0);
    } else if (other.role == eRingRole::Guarding && before != other.role) {
        Expect(eMoveType::BLOCK);
    } else if (HasLeaptBack(before, other.role)) {
        Expect(eMoveType::DASH_BACKWARD);
        bool isOpen = other.role == eRingRole::Dodging && foreseen_ == eMoveType::MAX;
        if (isOpen && chance_.Chance(Attention()) && IsWorth(eMoveType::TAP)) Plan(eMoveType::TAP, 0);
    }
}

// A player who moves as soon as the robot is free has pressed the button before, and thinks little.
void BrakkaRandomAI::WatchTime(eRingRole before, const OpponentEyes::Look& now) {
    double since = std::exchange(changedAt_, now.at);
    if (since == 0) return;  // nobody could act before the first bell
    auto rested = float(now.at - since);
    bool wasFree = before == eRingRole::Free || before == eRingRole::Guarding;
    bool isOwnWill = now.role <= eRingRole::Taunting || now.role == eRingRole::Dodging;
    if (!wasFree && isOwnWill && now.role != eRingRole::Free && now.role != eRingRole::Guarding) habits_.NoteRest(0);
    if (before == eRingRole::Free && now.role != eRingRole::Reeling) habits_.NoteRest(rested);
}

// A charge after which the robot guards or stands free was taken back. Such a player still only waits.
void BrakkaRandomAI::WatchFeints(eRingRole before, const OpponentEyes::Look& now) {
    if (before != eRingRole::Gripping || now.move != eMoveType::CHARGE) return;
    bool isTakenBack = now.role == eRingRole::Free || now.role == eRingRole::Guarding;
    bool isMeant = now.role == eRingRole::Open || now.role >= eRingRole::Holding;
    if (isTakenBack || isMeant) habits_.NoteEnd(isTakenBack);
    if (isTakenBack) attackSeen_ = attackBefore_, lurks_ = std::min(lurks_ + Comes, 1.0f);
}

// Whether the player's latest move may answer a grab or a guard of the AI. Such a move shows no pattern.
bool BrakkaRandomAI::IsAnswer(eMoveType move) const {
    eRingRole own = eyes_.Seen().own;
    return own == eRingRole::Gripping || (move == eMoveType::CHARGE && own == eRingRole::Guarding);
}

void BrakkaRandomAI::Expect(eMoveType seen) {
    wasForeseen_ = foreseen_ == seen;
    habits_.Note(seen, awake_);
    bool isGuard = seen == eMoveType::BLOCK;
    bool knew = KnowsPattern();
    pattern_.Note(isGuard ? Habits::Guard : int(seen) + 1, IsAnswer(seen));
    if (!knew && KnowsPattern()) attackSeen_ = awake_;
    bool isWary = !Foresee() && chance_.Chance(Waits());
    if (isWary && own_->Role() == eRingRole::Guarding) SetBlock(false);
}
// A player who repeats a pattern mostly guards while the AI charges, so the AI lets the player come.
bool BrakkaRandomAI::AwaitsAttack() const {
    bool isLong = seenRole_ == eRingRole::Guarding && Time::Now() - changedAt_ > LongestGuard;
    bool mayCome = own_->NormalizedDistance() <= InReach && !own_->Other().IsBeaten() && !isLong;
    return KnowsPattern() && mayCome && awake_ - attackSeen_ < AwaitsPattern;
}
bool BrakkaRandomAI::Foresee() {
    OpponentHabits::Guess next = habits_.Next();
    float doubt = (1 - next.sure) / RingTuning::Now().mostDoubt;
    bool isSure = doubt < 1 && chance_.Chance(Attention() * (1 - doubt));
    foreseen_ = isSure ? next.move : eMoveType::MAX;
    awaitsFrom_ = awake_ + double(next.after - GetsReady);
    return isSure;
}

// Prepares for the foreseen move, and returns whether the AI only waits.
bool BrakkaRandomAI::Awaits() {
    if (AwaitsAttack() && own_->IsFree() && next_ == eMoveType::MAX) {
        own_->Guard(false), blockFor_ = Rhythm;
        return true;
    }
    if (foreseen_ == eMoveType::MAX || awake_ < awaitsFrom_) return false;
    if (awake_ > awaitsFrom_ + Patience) return foreseen_ = eMoveType::MAX, false;
    if (!own_->IsFree() || IsLetAlone() || foreseen_ == eMoveType::DASH_BACKWARD) return false;
    if (foreseen_ == eMoveType::BLOCK) {
        if (next_ == eMoveType::MAX && eyes_.Seen().role != eRingRole::Gripping && !WaitsInFeint())
            Plan(eMoveType::CHARGE, chance_.Range(Rhythm, OffBeat)), foreseen_ = eMoveType::MAX, isInGuard_ = true;
        return false;
    }
    if (foreseen_ == eMoveType::CHARGE || foreseen_ == eMoveType::TAUNT) own_->Release(eButton::BLOCK);
    else own_->Guard(false), blockFor_ = Rhythm;
    return true;
}

// How ready the AI is for an attack that it hasn't foreseen, from 0 to 1.
float BrakkaRandomAI::Readiness(const OpponentEyes::Look& seen) const {
    const RingKind& kind = RingMatch::Current()->Kind();
    bool isCard = seen.move != eMoveType::TAP && seen.move != eMoveType::SWIPE && seen.move != eMoveType::CHARGE;
    if (isCard && kind.clock && seen.isWindingUp) return std::max(Haste(), difficulty_);
    if (!isCard || kind.clock) return Haste();
    return std::max(Haste(), Attention() * (kind.hasSubmissions ? 1 : RingTuning::Now().wary));
}

// An attack that lands in time stops a charge.
eMoveType BrakkaRandomAI::AgainstCharge(const OpponentEyes::Look& seen, float delay) {
    if (chance_.Chance((4 * habits_.TakesBack() - 2) * Attention())) return eMoveType::BLOCK;
    bool hasTime = seen.lands - Time::Now() + InTime > double(delay + Late() + Acts);
    return hasTime || own_->IsOnArenaEdge() ? eMoveType::TAP : eMoveType::DASH_BACKWARD;
}

void BrakkaRandomAI::TakeDecisionForCounterMove(const OpponentEyes::Look& seen) {
    if (m_balanceInfo.m_DEBUG_disableCounterDecisions || own_->Role() >= eRingRole::Reeling) return;
    // With a clock, a beaten AI reacts less often, because the player couldn't throw it out in time otherwise.
    if (own_->IsBeaten() && RingMatch::Current()->Kind().clock && chance_.Chance(1 - difficulty_)) return;
    bool isForeseen = seen.move == foreseen_, isCharge = seen.move == eMoveType::CHARGE,
         isBlow = seen.move == eMoveType::TAP || seen.move == eMoveType::SWIPE;
    if (isBlow && next_ != eMoveType::MAX && seen.lands < Time::Now()) return;
    bool isGuarding = own_->Role() == eRingRole::Guarding;
    if (isCharge && own_->Role() == eRingRole::Gripping) return;  // a guard would take back the AI's own charge
    if (isForeseen && isCharge) return Plan(AgainstCharge(seen, 0), 0);
    if (isCharge && (KnowsPattern() || chance_.Chance(ExpectsCharge()))) return Plan(AgainstCharge(seen, 0), 0);
    if (!isCharge && !isBlow && Time::Now() < offBalanceUntil_ && chance_.Chance(RingTuning::Now().offBalance)) return;
    float sure = isForeseen ? 1 : Readiness(seen);
    bool isStopped = isGuarding && !isCharge && !seen.isUnblockable;
    if (isStopped && (KnowsPattern() || chance_.Chance(isBlow ? Haste() : sure))) return SetBlock(false);
    // The AI draws an answer by lot, several times for a foreseen move, so that it ignores fewer of them.
    eMoveType answer = eMoveType::IDLE;
    for (int looks = 1 + int(sure * MoreLooks); looks > 0 && answer == eMoveType::IDLE; --looks)
        answer = m_weightMatrix.GetMoveByHash(seen.move, seen.isUnblockable, chance_);
    if (answer == eMoveType::MAX || answer == eMoveType::IDLE) return;
    bool isGuard = answer == eMoveType::BLOCK;
    float parries = Mix(&Info::m_parryAttemptPercentEasy, &Info::m_parryAttemptPercentHard);
    // A guarded card already costs the player a part of its price, and a hard AI would parry most of them.
    auto wantsParry = [&] {
        return isCharge || (isBlow && (std::exchange(stopSpam, false) || chance_.Chance(parries)));
    };
    if (isGuard && !isGuarding && wantsParry()) {
        // The AI doesn't parry a charge at its guard, because the player has done what the screen says.
        waitsToParry_ = !isCharge || charge_ != own_->Other().Blows();
        return;
    }
    float slowness = Mix(&Info::m_counterDelayVarianceEasy, &Info::m_counterDelayVarianceHard);
    float delay = chance_.Range(0.0f, slowness) * (1 - sure);
    Plan(isCharge && answer == eMoveType::TAP ? AgainstCharge(seen, delay) : answer, delay);
}
