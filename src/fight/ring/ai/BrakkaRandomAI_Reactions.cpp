#include <algorithm>
#include <cmath>

#include "engine/scene/Time.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/ai/BrakkaRandomAI.h"

// What it answers to a blow that has come to its end, and to what the other one begins.

using Info = OpponentBalanceInfo;
using Situation = eAiCustEnum;

namespace {

constexpr float LearnsEasy = 0.3f, LearnsHard = 0.9f;  // how surely he is ready for who hardly does but charge
constexpr double OffBalance = 0.9;                     // seconds after a guard has stopped his blow
constexpr int mostBroken = 6;
constexpr float GuardsAfterHit = 0.5f;  // how often the best one does, whatever else he would like to
constexpr float MoreLooks = 4;
constexpr float HeavyAnswer = 0.8f;
constexpr int maxStopped = 3;       // after so many blows that a guard has stopped, it grips
constexpr int maxBlockHits = 3;     // after so many guarded blows the next one is parried
constexpr float Rhythm = 0.05f;     // between two blows of a chain
constexpr float OffBeat = 0.12f;    // up to so late a charge begins, so that nobody gets used to it
constexpr float GetsReady = 0.5f;   // before the moment at which he has foreseen something,
constexpr float Patience = 1.2f;    // and waits for it so long
constexpr float StepsBack = 0.15f;  // a guard comes down so long after it has stopped the last blow
constexpr double InTime = 0.05;     // a blow that comes so long after a grip still stops it
constexpr float Comes = 0.25f;      // so much less one seems to lurk after each attack of his own
constexpr float HeldUp = 0.05f;     // who rests for less than that has pressed before he was free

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
        // Whose grip a blow has stopped isn't open for long, and presses on.
        if (own_->Role() == eRingRole::Striking && chance_.Chance(Haste())) return;
        blockFor_ = StepsBack, foreseen_ = eMoveType::MAX;
        if (WaitsInFeint()) return Plan(AfterFeint(), Rhythm);
        if (chance_.Chance(Attention())) return Plan(StrikesBack(), Late());
        AttemptDecisionForCustomType(Situation::OppStun, Late());
    } else if (blow.isGrip) {  // into the air; who has leapt back from it knows that before
        if (own_->Role() == eRingRole::Dodging || own_->Role() == eRingRole::Open) return Plan(StrikesBack(), Rhythm);
        AttemptDecisionForCustomType(Situation::OppStun, Late());
    }
}

// Of who hardly does anything else, at any moment.
float BrakkaRandomAI::ExpectsCharge() const {
    return habits_.Insists(eMoveType::CHARGE) * std::lerp(LearnsEasy, LearnsHard, difficulty_);
}

// By a blow, or by a guard in its last moment.
void BrakkaRandomAI::LearnFromBrokenCharge() { brokenCharges_ = std::min(brokenCharges_ + 3, mostBroken); }

void BrakkaRandomAI::OnOwnBlow(const RingBlow& blow) {
    bool wasCharge = blow.isGrip && std::exchange(isCharging_, false);
    bool wasParried = wasCharge && blow.outcome == eRingOutcome::Parried;
    if (wasParried && chance_.Chance(habits_.Attacks())) LearnFromBrokenCharge();  // else nothing would ever happen
    if (blow.outcome == eRingOutcome::Guarded) {
        offBalanceUntil_ = Time::Now() + OffBalance;
        if (++stopped_ >= maxStopped) return Plan(eMoveType::CHARGE, Late());  // which no guard stops
        if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitBlocked, Late());
    }
    if (blow.outcome != eRingOutcome::Landed) return;
    stopSpam = false, blockHits = stopped_ = 0;
    bool wouldBeGuarded = habits_.Worth(eMoveType::TAP, awake_) < -0.6f;
    if (combo_ != eButton::MAX) Plan(eMoveType::SPECIAL_MOVE, Rhythm);
    else if (chance_.Chance(ExpectsCard())) Plan(eMoveType::BLOCK, Rhythm);
    else if (chance_.Chance(Waits())) Plan(eMoveType::BLOCK, Rhythm);  // the next blow of his is on its way already
    else if (wouldBeGuarded) return;
    else if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitSuccess, Rhythm);
}

// To who has struck at one: a heavy blow, for he has saved the energy to answer a hold. Without health he is thrown out
// after it, or gripped.
eMoveType BrakkaRandomAI::AfterFeint() {
    if (own_->Other().IsBeaten()) combo_ = RingMatch::Current()->Kind().clock ? getSpecialMove() : eButton::CHARGE;
    return eMoveType::SWIPE;
}

// To who stands open: his card, or a blow, mostly a heavy one.
eMoveType BrakkaRandomAI::StrikesBack() {
    if (WaitsInFeint()) return AfterFeint();
    if (WantsCard()) return eMoveType::SPECIAL_MOVE;
    float heavy = std::max(HeavyAnswer, Haste()) * (1 - Lurks());  // who lurks is soon back in his guard
    return chance_.Chance(heavy) ? eMoveType::SWIPE : eMoveType::TAP;
}

void BrakkaRandomAI::TakeDecisionForBlockSuccess(const RingBlow& blow) {
    bool counts = !blow.isGrip &&
                  chance_.Chance(Mix(&Info::m_percentSpamExploitCounterEasy, &Info::m_percentSpamExploitCounterHard));
    if (counts && ++blockHits >= maxBlockHits) stopSpam = true, blockHits = 0;
    bool isAwaited = foreseen_ == eMoveType::TAP || foreseen_ == eMoveType::SWIPE;
    if (wasForeseen_ || isAwaited || WaitsInFeint() ||
        chance_.Chance(Waits())) {  // he has waited for it, and strikes back
        foreseen_ = eMoveType::MAX;
        blockFor_ = Rhythm;
        return Plan(StrikesBack(), Rhythm);
    }
    if (blow.isGrip || blow.isEnder) blockFor_ = StepsBack;  // now the other one stands open
    if (chance_.Chance(Mastery() * (1 - Haste()))) return Plan(StrikesBack(), Late());
    AttemptDecisionForCustomType(blow.isGrip    ? Situation::BlockSuccessSpecial
                                 : blow.isEnder ? Situation::BlockSuccessEnder
                                                : Situation::BlockSuccess,
                                 Late());
}

// --- What the other one begins

// With the ropes behind him he stands open at once.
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
    if (std::exchange(seenBlow_, other.blows) != other.blows && isAttacking) {  // else it is taken back already
        if (other.isFirst && before == eRingRole::Striking && other.role == before) habits_.NoteRest(0);
        if (own_->IsFree() && Time::Now() > guessesTill_)
            lurks_ = std::max(lurks_ - Comes, 0.0f);  // else he only answers
        comesWhileHelpless_ = own_->Role() >= eRingRole::Reeling;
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
        if (isOpen && chance_.Chance(Attention()) && IsWorth(eMoveType::TAP)) Plan(eMoveType::TAP, 0);  // after him
    }
}

// When he does something says how much he thinks. Who moves as soon as he can has pressed before.
void BrakkaRandomAI::WatchTime(eRingRole before, const OpponentEyes::Look& now) {
    double since = std::exchange(changedAt_, now.at);
    if (since == 0) return;  // nobody could act before the first bell
    auto rested = float(now.at - since);
    bool isAtOnce = before == eRingRole::Striking && now.role == eRingRole::Gripping;
    bool wasFree = before == eRingRole::Free || before == eRingRole::Guarding;
    bool isOwnWill = now.role <= eRingRole::Taunting || now.role == eRingRole::Dodging;
    if (!wasFree && isOwnWill && now.role != eRingRole::Free && now.role != eRingRole::Guarding) habits_.NoteRest(0);
    if (before == eRingRole::Free && now.role != eRingRole::Reeling) habits_.NoteRest(rested);
    // A charge is only known as one a moment after it has begun.
    double began = now.at - double(now.isWindingUp && now.move == eMoveType::CHARGE ? ControlsScript::UntilCharge : 0);
    if ((wasFree && rested > HeldUp && isOwnWill) || isAtOnce) habits_.NoteBeat(began);
}

// Out of a charge straight into his guard: he has only guarded.
void BrakkaRandomAI::WatchFeints(eRingRole before, const OpponentEyes::Look& now) {
    if (before != eRingRole::Gripping || now.move != eMoveType::CHARGE) return;
    bool isTakenBack = now.role == eRingRole::Free || now.role == eRingRole::Guarding;
    bool isMeant = now.role == eRingRole::Open || now.role >= eRingRole::Holding;
    if (isTakenBack || isMeant) habits_.NoteEnd(isTakenBack);
}

// Who does the same after the same again and again finds the answer ready.
void BrakkaRandomAI::Expect(eMoveType seen) {
    wasForeseen_ = foreseen_ == seen;
    habits_.Note(seen, awake_);
    bool isWary = !Foresee() && chance_.Chance(Waits());
    if (isWary && own_->Role() == eRingRole::Guarding) SetBlock(false);
}
bool BrakkaRandomAI::Foresee() {
    OpponentHabits::Guess next = habits_.Next();
    float doubt = (1 - next.sure) / RingTuning::Now().mostDoubt;
    bool isSure = doubt < 1 && chance_.Chance(Attention() * (1 - doubt));
    foreseen_ = isSure ? next.move : eMoveType::MAX;
    awaitsFrom_ = awake_ + double(next.after - GetsReady);
    return isSure;
}

// He guards until the blow comes, and charges into a guard, but for one that a charge is taken back for: that is soon
// gone. For a charge or a taunt he has his hands free, and strikes when he sees it. Whether he only waits.
bool BrakkaRandomAI::Awaits() {
    if (foreseen_ == eMoveType::MAX || awake_ < awaitsFrom_) return false;
    if (awake_ > awaitsFrom_ + Patience) return foreseen_ = eMoveType::MAX, false;
    if (!own_->IsFree() || IsLetAlone() || foreseen_ == eMoveType::DASH_BACKWARD) return false;
    if (foreseen_ == eMoveType::BLOCK) {
        if (next_ == eMoveType::MAX && eyes_.Seen().role != eRingRole::Gripping)
            Plan(eMoveType::CHARGE, chance_.Range(Rhythm, OffBeat)), foreseen_ = eMoveType::MAX, isInGuard_ = true;
        return false;
    }
    if (foreseen_ == eMoveType::CHARGE || foreseen_ == eMoveType::TAUNT) own_->Release(eButton::BLOCK);
    else own_->Guard(false), blockFor_ = Rhythm;
    return true;
}

// From 0 to 1. A card is expected most where it may end the match. Where time runs, only one that is wound up does.
float BrakkaRandomAI::Readiness(const OpponentEyes::Look& seen) const {
    const RingKind& kind = RingMatch::Current()->Kind();
    bool isCard = seen.move != eMoveType::TAP && seen.move != eMoveType::SWIPE && seen.move != eMoveType::CHARGE;
    if (isCard && kind.clock && seen.isWindingUp) return std::max(Haste(), difficulty_);
    if (!isCard || kind.clock) return Haste();
    return std::max(Haste(), Attention() * (kind.hasSubmissions ? 1 : RingTuning::Now().wary));
}

// A blow stops it, if there is time for one. Else he leaps back, where there is room. Who mostly takes it back wants
// that blow, and strikes out of his guard after it: so there is none for him.
eMoveType BrakkaRandomAI::AgainstCharge(const OpponentEyes::Look& seen, float delay) {
    if (chance_.Chance((4 * habits_.TakesBack() - 2) * Attention())) return eMoveType::BLOCK;
    bool hasTime = seen.lands - Time::Now() + InTime > double(delay + Late() + Acts);
    return hasTime || own_->IsOnArenaEdge() ? eMoveType::TAP : eMoveType::DASH_BACKWARD;
}

void BrakkaRandomAI::TakeDecisionForCounterMove(const OpponentEyes::Look& seen) {
    if (m_balanceInfo.m_DEBUG_disableCounterDecisions || own_->Role() >= eRingRole::Reeling) return;
    // Where time runs, a beaten one is slow: else nobody would get him out before its end.
    if (own_->IsBeaten() && RingMatch::Current()->Kind().clock && chance_.Chance(1 - difficulty_)) return;
    bool isForeseen = seen.move == foreseen_, isCharge = seen.move == eMoveType::CHARGE,
         isBlow = seen.move == eMoveType::TAP || seen.move == eMoveType::SWIPE;
    if (isBlow && next_ != eMoveType::MAX && seen.lands < Time::Now()) return;  // he answers already what became of it
    bool isGuarding = own_->Role() == eRingRole::Guarding;
    if (isForeseen && isCharge) return Plan(AgainstCharge(seen, 0), 0);
    if (isCharge && chance_.Chance(ExpectsCharge())) return Plan(AgainstCharge(seen, 0), 0);
    if (!isCharge && !isBlow && Time::Now() < offBalanceUntil_ && chance_.Chance(RingTuning::Now().offBalance)) return;
    float sure = isForeseen ? 1 : Readiness(seen);
    bool isStopped = isGuarding && !isCharge && !seen.isUnblockable;
    if (isStopped && chance_.Chance(isBlow ? Haste() : sure)) return SetBlock(false);  // his guard is right
    eMoveType answer = eMoveType::IDLE;  // what he has foreseen leaves him cold less often
    for (int looks = 1 + int(sure * MoreLooks); looks > 0 && answer == eMoveType::IDLE; --looks)
        answer = m_weightMatrix.GetMoveByHash(seen.move, seen.isUnblockable, chance_);
    if (answer == eMoveType::MAX || answer == eMoveType::IDLE) return;
    bool isGuard = answer == eMoveType::BLOCK;
    float parries = Mix(&Info::m_parryAttemptPercentEasy, &Info::m_parryAttemptPercentHard);
    // A card is only guarded: it costs its player half already, and a hard opponent would else parry most of them.
    auto wantsParry = [&] {
        return isCharge || (isBlow && (std::exchange(stopSpam, false) || chance_.Chance(parries)));
    };
    if (isGuard && !isGuarding && wantsParry()) {
        // Whoever charges at his guard has done what the screen says.
        waitsToParry_ = !isCharge || charge_ != own_->Other().Blows();
        return;
    }
    float slowness = Mix(&Info::m_counterDelayVarianceEasy, &Info::m_counterDelayVarianceHard);
    float delay = chance_.Range(0.0f, slowness) * (1 - sure);
    Plan(isCharge && answer == eMoveType::TAP ? AgainstCharge(seen, delay) : answer, delay);
}
