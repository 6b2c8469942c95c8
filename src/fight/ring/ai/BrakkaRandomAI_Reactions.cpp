#include <algorithm>

#include "engine/scene/Time.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/ai/BrakkaRandomAI.h"

// What it answers to a blow that has come to its end, and to what the other one begins.

using Info = OpponentBalanceInfo;
using Situation = eAiCustEnum;

namespace {

constexpr int maxStopped = 3;    // after so many blows that a guard has stopped, it grips
constexpr int maxBlockHits = 3;  // after so many guarded blows the next one is parried
constexpr int mostRepeats = 4;
constexpr float Sees = 0.12f, Rhythm = 0.05f;
constexpr float SeesBehindGuard = 0.3f;  // a charge, in time

eMoveType RowOf(const Card& card) {
    switch (card.m_specialTier) {
        case eCardTier::SP_SUPER:
            return eMoveType::SUPER;
        case eCardTier::SP_SIGNATURE:
            return eMoveType::SIGNATURE;
        case eCardTier::SP_SHARED:
            return eMoveType::SPECIAL_MOVE;
        default:
            return card.m_type;
    }
}

}  // namespace

void BrakkaRandomAI::OnBlow(const RingBlow& blow) {
    if (!own_ || !m_enableAI || m_balanceInfo.m_DEBUG_disableReactionDecisions) return;
    if (blow.striker == own_.Get()) return OnOwnBlow(blow);
    if (blow.outcome == eRingOutcome::Landed) {
        spamExploitCheck = blow.isOpener, combo_ = eButton::MAX;
        AttemptDecisionForCustomType(blow.isEnder ? Situation::GotHitEnder : Situation::GotHit, Sees);
    } else if (blow.outcome == eRingOutcome::Guarded) {
        TakeDecisionForBlockSuccess(blow);
    } else if (blow.outcome == eRingOutcome::Parried) {
        blockFor_ = 0.01f;
        AttemptDecisionForCustomType(Situation::OppStun, Sees);
    }
}

void BrakkaRandomAI::OnOwnBlow(const RingBlow& blow) {
    if (blow.outcome == eRingOutcome::Guarded) {
        if (++stopped_ >= maxStopped) return Plan(eMoveType::CHARGE, Sees);  // which no guard stops
        if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitBlocked, Sees);
    }
    if (blow.outcome != eRingOutcome::Landed) return;
    stopSpam = false, blockHits = stopped_ = 0;
    if (combo_ != eButton::MAX) Plan(eMoveType::SPECIAL_MOVE, Rhythm);
    else if (!blow.isEnder) AttemptDecisionForCustomType(Situation::HitSuccess, Rhythm);
}

void BrakkaRandomAI::TakeDecisionForBlockSuccess(const RingBlow& blow) {
    bool counts = chance_.Chance(Mix(&Info::m_percentSpamExploitCounterEasy, &Info::m_percentSpamExploitCounterHard));
    if (counts && ++blockHits >= maxBlockHits) stopSpam = true, blockHits = 0;
    if (blow.isGrip || blow.isEnder) blockFor_ = 0.01f;  // now the other one stands open
    AttemptDecisionForCustomType(blow.isGrip    ? Situation::BlockSuccessSpecial
                                 : blow.isEnder ? Situation::BlockSuccessEnder
                                                : Situation::BlockSuccess,
                                 Sees);
}

// --- What the other one begins

void BrakkaRandomAI::WatchMoves() {
    const ControlsScript& other = own_->Other();
    bool isTaunting = other.Role() == eRingRole::Taunting;
    if (std::exchange(seenBlow_, other.Blows()) != seenBlow_) {
        TakeDecisionForCounterMove(other.Playing());
    } else if (isTaunting && !sawTaunt_) {
        Plan(m_weightMatrix.GetMoveByHash(eMoveType::TAUNT, false, chance_), Sees);
    }
    sawTaunt_ = isTaunting;
}

// Who does the same again and again is seen through.
eMoveType BrakkaRandomAI::AnswerTo(eMoveType row, bool isUnblockable) {
    eMoveType answer = eMoveType::IDLE;
    repeats_ = std::exchange(seenRow_, row) == row ? std::min(repeats_ + 1, mostRepeats) : repeats_ / 2;
    for (int look = 0; look <= repeats_ && answer == eMoveType::IDLE; ++look)
        answer = m_weightMatrix.GetMoveByHash(row, isUnblockable, chance_);
    return answer;
}

void BrakkaRandomAI::TakeDecisionForCounterMove(const Card& card) {
    if (m_balanceInfo.m_DEBUG_disableCounterDecisions || own_->Role() >= eRingRole::Reeling) return;
    bool isGuarding = own_->Role() == eRingRole::Guarding;
    if (isGuarding && card.IsCharge() && !chance_.Chance(SeesBehindGuard)) return;
    bool isUnblockable = card.m_blockableType == eCardBlockableType::UNBLOCKABLE && !card.IsCharge();
    eMoveType answer = AnswerTo(RowOf(card), isUnblockable);
    if (answer == eMoveType::MAX || answer == eMoveType::IDLE) return;
    bool isBlow = !card.isSpecial();
    bool isGuard = answer == eMoveType::BLOCK;
    if (isGuard && isGuarding) return SetBlock(false);
    float parries = Mix(&Info::m_parryAttemptPercentEasy, &Info::m_parryAttemptPercentHard);
    if (isGuard && (card.IsCharge() || (isBlow && (std::exchange(stopSpam, false) || chance_.Chance(parries))))) {
        waitsToParry_ = true;
        return;
    }
    float slowness = Mix(&Info::m_counterDelayVarianceEasy, &Info::m_counterDelayVarianceHard);
    float delay = Sees + chance_.Range(0.0f, slowness) * (1 - float(repeats_) / mostRepeats);
    if (std::exchange(spamExploitCheck, false) && isBlow && isGuard) delay = 0;
    Plan(answer, delay);
}
