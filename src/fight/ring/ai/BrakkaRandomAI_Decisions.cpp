#include <algorithm>

#include "characters/CharacterDetails.h"
#include "characters/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/ai/BrakkaRandomAI.h"

// What it does by itself, and how a decision becomes a press.

using Info = OpponentBalanceInfo;
using Situation = eAiCustEnum;

namespace {

constexpr int DISTANCE_CLOSE = 19, DISTANCE_MEDIUM = 39;  // percent of the furthest apart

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

}  // namespace

void BrakkaRandomAI::TakeDecision() {
    m_decisionTime =
        Mix(&Info::m_decisionFrequencyEasy, &Info::m_decisionFrequencyHard) +
        chance_.Range(0.0f, Mix(&Info::m_decisionFrequencyVarianceEasy, &Info::m_decisionFrequencyVarianceHard));
    if (own_->Other().Role() == eRingRole::Guarding) m_decisionTime *= 0.3f;  // he won't come out by himself
    if (ShouldTag()) return own_->Press(eButton::TAG);
    int distance = own_->NormalizedDistance();
    AttemptDecisionForCustomType(distance <= DISTANCE_CLOSE    ? Situation::CloseRange
                                 : distance <= DISTANCE_MEDIUM ? Situation::MediumRange
                                                               : Situation::FarRange,
                                 0);
}

void BrakkaRandomAI::AttemptDecisionForCustomType(Situation situation, float delay) {
    bool isByItself = situation <= Situation::FarRange;
    if (isByItself && own_->Other().IsWindingUp()) return;  // that is answered when it is seen
    eMoveType move = isByItself && own_->Other().Role() == eRingRole::Guarding
                         ? AnswerTo(eMoveType::BLOCK, false)
                         : m_WtMat.GetMoveByHash(situation, chance_);
    bool isForCard =
        situation == Situation::CloseRange || situation == Situation::HitBlocked || IsOpportunity(situation);
    Plan(isForCard && WantsCard() ? eMoveType::SPECIAL_MOVE : Preferred(move, situation), delay);
}

// Now and then it does what its robot is best at, or what an ability makes stronger at this moment.
eMoveType BrakkaRandomAI::Preferred(eMoveType move, Situation situation) {
    eMoveType other = eMoveType::MAX;
    if (situation == Situation::CloseRange || situation == Situation::MediumRange)
        if (chance_.Chance(m_balanceInfo.m_abilityDecisionPercent))
            other = GetPreferredMoveType(own_->Robot().CharacterDetailsRef()->m_PreferredMove);
    if (IsOpportunity(situation) && chance_.Chance(m_balanceInfo.m_abilityOpportunityPercent)) other = AbilityMove();
    return other == eMoveType::MAX || move == eMoveType::IDLE ? move : other;
}

void BrakkaRandomAI::ExecuteDecision(eMoveType move) {
    bool isAtEdge = own_->IsOnArenaEdge();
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
            return own_->Press(eButton::CHARGE);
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

// --- The guard

void BrakkaRandomAI::SetBlock(bool isParry) {
    own_->Guard(isParry);
    blockFor_ = Mix(&Info::m_blockHoldTimeEasy, &Info::m_blockHoldTimeHard);
}

// A parry is a guard raised just before the blow lands.
void BrakkaRandomAI::StepBlock() {
    const ControlsScript& other = own_->Other();
    if (waitsToParry_ && other.LandsIn() <= RingMatch::Current()->ParryTime(false) * 0.8f) {
        waitsToParry_ = false;
        if (other.LandsIn() > 0) SetBlock(true);
    }
    if (blockFor_ > 0 && (blockFor_ -= Time::Delta()) <= 0) own_->Release(eButton::BLOCK);
}
