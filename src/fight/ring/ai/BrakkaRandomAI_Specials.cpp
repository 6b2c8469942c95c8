#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/ring/Card.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/ai/BrakkaRandomAI.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharacterDetails.h"
#include "types/AbilityTypes.h"

// When it plays a card, and when it answers one.

using Info = OpponentBalanceInfo;

namespace {

constexpr float Forgets = 0.8f;  // an answer, at each hold that passes without one
constexpr eButton Cards[] = {eButton::MOVE_1, eButton::MOVE_2, eButton::MOVE_3};  // the dearest first
constexpr float LetsPass = 0.35f;                                                 // after two holds without one
constexpr float LeastAlways = 0.25f;                                              // when the hold may be the end
constexpr float RunsOver = 0.5f;                                                  // so much less careful then
constexpr float ByOneBlow = 0.6f;                                                 // so much energy may come
constexpr double PlaysSoon = 3.5;                                                 // seconds after it has lit up
constexpr float Charged = 0.7f;                                                   // of all its energy
constexpr float Dares = 0.5f;  // so much less one who lurks is spared a hold that he could answer
constexpr float FeintLeast = 0.17f, FeintMost = 0.33f;  // seconds: everybody has seen the arm, and no blow lands yet
constexpr float FeintsAnyway = 0.5f;                    // of how often it does before one who always strikes at it
constexpr float FeintsAtLast = 0.8f;                    // before one who has hardly any health left: one hold ends it
constexpr double GuessesFor = 1.3;                      // seconds, for which a blow may be meant for it
constexpr float CallsPartner = 0.35f;                   // when it holds somebody

// Where one card decides the match, it saves its energy for that. Whom a card leaves without health gives up.
bool MayWin(const Card& card, const ControlsScript& other, float taken) {
    const RingKind& kind = RingMatch::Current()->Kind();
    if (kind.clock) return card.IsDecider();
    return !kind.hasSubmissions || other.Health() <= taken || card.m_specialTier == eCardTier::SP_SUPER;
}

}  // namespace

bool BrakkaRandomAI::WantsCard() {
    if (!chance_.Chance(Mix(&Info::m_spAttemptProbabilityEasy, &Info::m_spAttemptProbabilityHard))) return false;
    return getSpecialMove() != eButton::MAX;
}

// The dearest one that the other can't answer. Of those that he can the more careful AI plays none, unless its energy
// would run over.
eButton BrakkaRandomAI::getSpecialMove() {
    eButton dared = eButton::MAX;
    for (eButton button : Cards) {
        const Card* card = own_->CardOf(button);
        if (!card || !own_->CanPay(*card) || !MayWin(*card, own_->Other(), m_balanceInfo.damage.strong)) continue;
        if (!Exchange().HasAnswer(own_->Other(), *card)) return button;
        if (dared == eButton::MAX || chance_.Chance(0.5f)) dared = button;
    }
    const RingKind& kind = RingMatch::Current()->Kind();
    // A hold that can end the fight is worth a risk: even somebody who presses at random may answer it by luck.
    bool isEnd = (kind.hasPins || kind.hasSubmissions) && own_->Other().IsBeaten();
    if (isEnd && chance_.Chance(Restlessness())) return dared;
    // Below a ladder one answer decides who climbs first: nothing is wasted before he has let some holds pass.
    bool mayDecide = kind.hasLadder && !IsBehind() && expectsAnswers_ > LetsPass;
    bool isWasted = own_->Energy().IsFull() && expectsAnswers_ <= 0.5f && !chance_.Chance(Haste());
    float keeps = AvoidsAnswers();
    if (isWasted && !mayDecide) keeps *= RunsOver;
    return chance_.Chance(keeps) ? eButton::MAX : dared;
}

// Some cards come out of a blow, so that they are harder to see.
void BrakkaRandomAI::SpecialMoveCombo() {
    eButton card = std::exchange(combo_, eButton::MAX);
    if (card == eButton::MAX) card = getSpecialMove();
    else return own_->Press(card);
    if (card == eButton::MAX) return SetCharge();
    bool isStunned = own_->Other().Role() == eRingRole::Open;
    if (isStunned || !chance_.Chance(Mix(&Info::m_comboSpecialMoveEasy, &Info::m_comboSpecialMoveHard)))
        return own_->Press(card);
    combo_ = card;
    own_->Press(eButton::TAP);
}

// Whoever could answer it is struck instead, or laughed at behind his guard. Whoever has stopped some of them is waited
// for, and whoever hammers runs into any charge's way.
void BrakkaRandomAI::SetCharge() {
    bool isInGuard = std::exchange(isInGuard_, false);
    if (chance_.Chance(std::max(isInGuard ? 0 : Waits(), ExpectsCard()))) return SetBlock(false);
    if (brokenCharges_ > 0 && chance_.Chance(Attention() * (1 - Lurks()))) {
        --brokenCharges_;
        if (IsWorth(eMoveType::BLOCK)) SetBlock(false);
        return;
    }
    const Card* charge = own_->CardOf(eButton::CHARGE);
    bool isAnswered = charge && Exchange().HasAnswer(own_->Other(), *charge);
    bool letsGuess = !RingMatch::Current()->IsAmongFirst() && !own_->Other().LooksOpen() && chance_.Chance(Lurks());
    float dares = Lurks() * (IsCharged() ? 1 : Dares);
    bool isRisky = isAnswered && chance_.Chance(AvoidsAnswers() * (1 - dares));
    isCharging_ = letsGuess || !isRisky;
    if (isCharging_) return Charge(letsGuess, isRisky);
    if (isInGuard) return SetBlock(false);  // a blow would only leave it open
    own_->Press(eyes_.Seen().role == eRingRole::Guarding ? eButton::TAUNT : eButton::TAP);
}

// Before one who lurks behind his guard it may take its charge back, as he could, and waits for the blow that was meant
// to stop it. The more he strikes at a drawn back arm, the more often.
void BrakkaRandomAI::Charge(bool letsGuess, bool isFeint) {
    if (std::exchange(isGuessing_, letsGuess)) strikesAtArm_ *= 1 - LearnsGuess;  // he has let the last one pass
    const RingTuning& n = RingTuning::Now();
    float feints = std::lerp(n.feintsEasy, n.feintsHard, difficulty_) * std::lerp(FeintsAnyway, 1.0f, strikesAtArm_);
    if (own_->Other().Health() <= m_balanceInfo.damage.veryWeak) feints = std::max(feints, FeintsAtLast);
    feintIn_ = letsGuess && (isFeint || chance_.Chance(feints)) ? chance_.Range(FeintLeast, FeintMost) : -1;
    if (letsGuess) guessesTill_ = Time::Now() + GuessesFor;
    hasFeinted_ = false;
    own_->LetGuess(letsGuess);
    own_->Press(eButton::CHARGE);
}
void BrakkaRandomAI::StepFeint() {
    if (feintIn_ < 0 || own_->Role() != eRingRole::Gripping || (feintIn_ -= Time::Delta()) >= 0) return;
    isCharging_ = false, hasFeinted_ = true;
    own_->Release(eButton::BLOCK);  // it may still want the last one
    SetBlock(false);
}
bool BrakkaRandomAI::WaitsInFeint() const { return hasFeinted_ && Time::Now() < guessesTill_; }

// Enough energy to answer also an answer.
bool BrakkaRandomAI::IsCharged() const { return own_->Energy().Value() >= Charged * own_->Energy().EnergyMax(); }

// The strongest of those who are far better off, or -1. The weaker it is itself, the sooner it leaves.
int BrakkaRandomAI::ShouldTag() {
    const RingMatch& match = *RingMatch::Current();
    const Card* change = CardCollection::Get().GetCardBy(eMyButton::Tag_Out);
    const int freshest = match.Mate(*own_);
    if (freshest < 0 || !change || !own_->CanPay(*change)) return -1;  // else it would only stand there
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    const ZELTTagTeam& team = *Fight::Current().teams.OpponentTagTeam();
    const float own = own_->Health(), weak = n.PIN_HEALTH_QTE * n.m_TagPINFactor;
    if (own <= weak) return team.HealthLeft(freshest) > weak ? freshest : -1;
    auto points = [&](int robot) { return team.GetPlayerAtIndex(robot)->m_HealthManager->m_CurrentHealth; };
    const float lead =
        std::min(1.0f, n.m_TagThreshold_DeltaHP + n.m_TagThreshIncrement * float(match.OpponentsChanges()));
    int best = -1;
    for (int mate = 0; mate < team.GetSize(); ++mate) {
        const bool isFit = mate != team.GetPlayerIndex() && team.HealthLeft(mate) > weak;
        const bool isBetter = isFit && 1 - points(team.GetPlayerIndex()) / points(mate) >= lead;  // of what he has
        if (isBetter && (best < 0 || points(mate) > points(best))) best = mate;
    }
    if (best >= 0 && !chance_.Chance(currTagProb)) {
        currTagProb += std::lerp(n.tagProbIncrMax, n.tagProbIncrMin, own);
        return -1;
    }
    return best;
}

// What an ability that runs makes stronger, or safe from an answer.
eMoveType BrakkaRandomAI::AbilityMove() const {
    using C = eAbilityCategoryType;
    constexpr std::pair<C, eMoveType> moves[] = {{C::DAMAGE_T2T, eMoveType::SWIPE},
                                                 {C::DAMAGE_CHARGE, eMoveType::CHARGE},
                                                 {C::CHARGE_UNBLOCKABLE, eMoveType::CHARGE},
                                                 {C::NO_REVERSE_CHARGE, eMoveType::CHARGE},
                                                 {C::DAMAGE_SPECIAL, eMoveType::SPECIAL_MOVE},
                                                 {C::NO_REVERSE_SPECIAL, eMoveType::SPECIAL_MOVE},
                                                 {C::DAMAGE_SIGNATURE, eMoveType::SPECIAL_MOVE},
                                                 {C::NO_REVERSE_SIGNATURE, eMoveType::SPECIAL_MOVE}};
    for (auto [ability, move] : moves)
        if (own_->Robot().ContenderRef()->GetAbilityByCategory(ability)) return move;
    return eMoveType::MAX;
}

// Everybody sees the other one's cards light up. Who only presses on plays them at once.
void BrakkaRandomAI::WatchGauge() {
    const ControlsScript& other = own_->Other();
    float energy = other.Energy().Value();
    auto isPayable = [&](eButton button) { return other.CardOf(button) && other.CanPay(*other.CardOf(button)); };
    auto isNext = [&](eButton button) {
        return other.CardOf(button) && !isPayable(button) && other.CardOf(button)->m_cost <= energy + ByOneBlow;
    };
    isNearlyLit_ = std::ranges::any_of(Cards, isNext);
    auto payable = int(std::ranges::count_if(Cards, isPayable));
    if (std::exchange(payable_, payable) >= payable) return;
    litUpAt_ = Time::Now();
    if (chance_.Chance(ExpectsCard())) Plan(eMoveType::BLOCK, Late());
}
float BrakkaRandomAI::ExpectsCard() const {
    if (Time::Now() - litUpAt_ < PlaysSoon) return Restlessness() * (1 - Lurks());
    return isNearlyLit_ ? Haste() * (1 - Lurks()) : 0;
}

// --- Answers

// The settings may give one range for all tempers.
float BrakkaRandomAI::OfReversals(float Info::*easy, float Info::*hard) const {
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    if (!config.AIDifficultySetReversal) return Mix(easy, hard);
    return std::lerp(config.AIDifficultySetReversalMin, config.AIDifficultySetReversalMax, difficulty_);
}
float BrakkaRandomAI::AvoidsAnswers() const {
    float usual = OfReversals(&Info::m_avoidReversalPercentEasy, &Info::m_avoidReversalPercentHard);
    // By luck, too, half the health is lost. Who only waits for his card hardly ever is in time.
    usual = std::lerp(usual, habits_.Attacks(), habits_.Restlessness());
    float more = 2 * expectsAnswers_ - 1;  // than of somebody new
    return more < 0 ? usual * (1 + more) : std::lerp(usual, 1.0f, more * std::max(Mastery(), Haste()));
}

// Who has answered a hold is not given another one to answer, until he has let some pass. Who never answers is held
// all the more.
void BrakkaRandomAI::WatchAnswers() {
    if (own_->Role() == eRingRole::Holding) mayBeAnswered_ = Exchange().HasAnswer(own_->Other(), Exchange().HeldWith());
    else if (wasHolding_ && mayBeAnswered_)
        expectsAnswers_ = own_->Role() == eRingRole::Held ? 1 : expectsAnswers_ * Forgets;
}

void BrakkaRandomAI::WatchHold() {
    WatchAnswers();
    bool isHolding = own_->Role() == eRingRole::Holding;
    if (isHolding && !wasHolding_ && chance_.Chance(CallsPartner)) own_->Press(eButton::TAG);
    wasHolding_ = isHolding;
    bool isAsked = Exchange().IsAsking() && Exchange().Held() == own_.Get();
    if (isAsked && !sawHold_) answerIn_ = WantsToAnswer() ? chance_.Range(0.25f, 0.6f) : -1;
    if (isAsked && !sawHold_ && answerIn_ < 0) RingMatch::Current()->Exchange().GoOnSoon();
    sawHold_ = isAsked;
    if (answerIn_ < 0 || (answerIn_ -= Time::Delta()) >= 0) return;
    if (eButton card = Answer(); card != eButton::MAX) own_->Press(card);
}

// The dearest that it can pay: it is the hardest to answer.
eButton BrakkaRandomAI::Answer() const {
    auto fits = [&](eButton button) {
        return own_->CardOf(button) && Exchange().CanAnswer(*own_, *own_->CardOf(button));
    };
    auto found = std::ranges::find_if(Cards, fits);
    return found == std::end(Cards) ? eButton::MAX : *found;
}

// Beginners meet an easier game.
bool BrakkaRandomAI::WantsToAnswer() {
    eButton answer = Answer();
    if (answer == eButton::MAX || m_balanceInfo.m_DEBUG_disableReactionDecisions) return false;
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    int level = Exchange().Answers() > 0 ? n.AIRevOfReversalLevel : n.AIReversalLevel;
    if (Fight::Current().setup.playerLevel < level || RingMatch::Current()->IsAmongFirst()) return false;
    // That is not the end, but what he answers might be, if he doesn't only press on.
    const DamageDefinitions& damage = m_balanceInfo.damage;
    bool isThrow = Exchange().HeldWith().IsCharge() && own_->Health() > damage.weak && !chance_.Chance(Restlessness());
    if (!isThrow && own_->Health() < damage.veryStrong && chance_.Chance(std::max(LeastAlways, Mastery()))) return true;
    if (Exchange().HasAnswer(own_->Other(), *own_->CardOf(answer)) && chance_.Chance(AvoidsAnswers())) return false;
    float share = own_->Energy().Value() > 0.95f * own_->Energy().EnergyMax()
                      ? Mix(&Info::m_spReversalPercentFullEasy, &Info::m_spReversalPercentFullHard)
                      : OfReversals(&Info::m_spReversalProbabilityEasy, &Info::m_spReversalProbabilityHard);
    const RingKind& kind = RingMatch::Current()->Kind();
    bool mayEnd = kind.hasSubmissions || (kind.hasPins && own_->IsWeak()) || Exchange().HeldWith().IsDecider();
    if (mayEnd && !isThrow) share = 0.4f + 0.6f * share;
    return chance_.Chance(std::max(share, Haste()));
}
