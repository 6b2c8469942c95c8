#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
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

using Info = OpponentBalanceInfo;

namespace {

// `expectsAnswers_` is multiplied by this after each hold that the player doesn't answer.
constexpr float Forgets = 0.8f;
constexpr eButton Cards[] = {eButton::MOVE_1, eButton::MOVE_2, eButton::MOVE_3};  // most expensive first
// A new player's `expectsAnswers_` falls below this after two holds without an answer.
constexpr float LetsPass = 0.35f;
constexpr float LeastAlways = 0.25f;  // lowest chance to answer a hold that may end the fight
constexpr float RunsOver = 0.5f;      // factor for the AI's caution while its energy is full
constexpr float ByOneBlow = 0.6f;     // energy that one attack may bring
constexpr double PlaysSoon = 3.5;     // seconds in which a hasty player plays a card that has become ready
constexpr float Charged = 0.7f;       // share of the full energy from which `IsCharged()` is true
constexpr float Dares = 0.5f;  // how much a lurking player lowers the AI's caution while its energy is below `Charged`
// Seconds after which a feint ends: the player has seen the arm, but no attack can have landed.
constexpr float FeintLeast = 0.17f, FeintMost = 0.33f;
// Factor for the chance of a feint if the player never attacks when the AI draws its arm back.
constexpr float FeintsAnyway = 0.5f;
// Chance of a feint if the player has hardly any health left, at least.
constexpr float FeintsAtLast = 0.8f;
constexpr double GuessesFor = 1.3;     // seconds in which an attack of the player may be meant for the charge
constexpr float CallsPartner = 0.35f;  // chance to call a partner during a hold

// The AI saves its energy for cards that can decide the match.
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

// If the player can answer all cards of the AI, a careful AI often plays none.
eButton BrakkaRandomAI::getSpecialMove() {
    eButton dared = eButton::MAX;
    for (eButton button : Cards) {
        const Card* card = own_->CardOf(button);
        if (!card || !own_->CanPay(*card) || !MayWin(*card, own_->Other(), m_balanceInfo.damage.strong)) continue;
        if (!Exchange().HasAnswer(own_->Other(), *card)) return button;
        if (dared == eButton::MAX || chance_.Chance(0.5f)) dared = button;
    }
    const RingKind& kind = RingMatch::Current()->Kind();
    // A hold that can end the fight is worth the risk that a player who presses buttons at random answers it by luck.
    bool isEnd = (kind.hasPins || kind.hasSubmissions) && own_->Other().IsBeaten();
    if (isEnd && chance_.Chance(Restlessness())) return dared;
    if (KnowsPattern()) return eButton::MAX;  // one of the keys might answer the hold by luck
    // In a ladder match, one answer may decide who climbs first.
    bool mayDecide = kind.hasLadder && !IsBehind() && expectsAnswers_ > LetsPass;
    bool isWasted = own_->Energy().IsFull() && expectsAnswers_ <= 0.5f && !chance_.Chance(Haste());
    float keeps = AvoidsAnswers();
    if (isWasted && !mayDecide) keeps *= RunsOver;
    return chance_.Chance(keeps) ? eButton::MAX : dared;
}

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

// The AI may guard instead, for example if the player is hasty.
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
    if (isInGuard) return SetBlock(false);  // after an attack at the guard, the AI couldn't guard for a while
    own_->Press(eyes_.Seen().role == eRingRole::Guarding ? eButton::TAUNT : eButton::TAP);
}

// The AI may take back its charge if the player lurks behind the guard, and punish the attack that was to stop it.
void BrakkaRandomAI::Charge(bool letsGuess, bool isFeint) {
    // If `isGuessing_` is still true, the player hasn't attacked since the AI's last charge.
    if (std::exchange(isGuessing_, letsGuess)) strikesAtArm_ *= 1 - LearnsGuess;
    const RingTuning& n = RingTuning::Now();
    float feints = std::lerp(n.feintsEasy, n.feintsHard, difficulty_) * std::lerp(FeintsAnyway, 1.0f, strikesAtArm_);
    if (own_->Other().Health() <= m_balanceInfo.damage.veryWeak) feints = std::max(feints, FeintsAtLast);
    feintIn_ = letsGuess && (isFeint || chance_.Chance(feints)) ? chance_.Range(FeintLeast, FeintMost) : -1;
    if (letsGuess) guessesTill_ = Time::Now() + GuessesFor;
    hasFeinted_ = false;
    own_->AllowFeints(letsGuess);
    own_->Press(eButton::CHARGE);
}
void BrakkaRandomAI::StepFeint() {
    if (feintIn_ < 0 || own_->Role() != eRingRole::Gripping || (feintIn_ -= Time::Delta()) >= 0) return;
    isCharging_ = false, hasFeinted_ = true;
    own_->Release(eButton::BLOCK);
    SetBlock(false);
}
bool BrakkaRandomAI::WaitsInFeint() const { return hasFeinted_ && Time::Now() < guessesTill_; }

bool BrakkaRandomAI::IsCharged() const { return own_->Energy().Value() >= Charged * own_->Energy().EnergyMax(); }

// Index of the team mate who should come in now, or -1.
int BrakkaRandomAI::ShouldTag() {
    const RingMatch& match = *RingMatch::Current();
    const Card* change = CardCollection::Get().GetCardBy(eMyButton::Tag_Out);
    const int freshest = match.Mate(*own_);
    if (freshest < 0 || !change || !own_->CanPay(*change)) return -1;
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
        const bool isBetter = isFit && 1 - points(team.GetPlayerIndex()) / points(mate) >= lead;
        if (isBetter && (best < 0 || points(mate) > points(best))) best = mate;
    }
    if (best >= 0 && !chance_.Chance(currTagProb)) {
        currTagProb += std::lerp(n.tagProbIncrMax, n.tagProbIncrMin, own);
        return -1;
    }
    return best;
}

// A move that an active ability makes stronger or safer.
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

// When another card of the player becomes ready, the AI may guard, because a hasty player plays it at once.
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

// The config may set one range for all behaviours.
float BrakkaRandomAI::OfReversals(float Info::*easy, float Info::*hard) const {
    const EPISODE_AI_CONFIG& config = GameVariables::Instance().StoryModeConfig.AIConfig;
    if (!config.AIDifficultySetReversal) return Mix(easy, hard);
    return std::lerp(config.AIDifficultySetReversalMin, config.AIDifficultySetReversalMax, difficulty_);
}
float BrakkaRandomAI::AvoidsAnswers() const {
    float usual = OfReversals(&Info::m_avoidReversalPercentEasy, &Info::m_avoidReversalPercentHard);
    // A player who presses buttons at random may answer by luck.
    usual = std::lerp(usual, habits_.Attacks(), habits_.Restlessness());
    float more = 2 * expectsAnswers_ - 1;  // above 0: the player answers more often than a new one
    return more < 0 ? usual * (1 + more) : std::lerp(usual, 1.0f, more * std::max(Mastery(), Haste()));
}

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
    if (isAsked && !sawHold_ && answerIn_ < 0) RingMatch::Current()->Exchange().CloseWindowSoon();
    sawHold_ = isAsked;
    if (answerIn_ < 0 || (answerIn_ -= Time::Delta()) >= 0) return;
    if (eButton card = Answer(); card != eButton::MAX) own_->Press(card);
}

// The most expensive card that can answer the hold, because it is the hardest to answer in turn.
eButton BrakkaRandomAI::Answer() const {
    auto fits = [&](eButton button) {
        return own_->CardOf(button) && Exchange().CanAnswer(*own_, *own_->CardOf(button));
    };
    auto found = std::ranges::find_if(Cards, fits);
    return found == std::end(Cards) ? eButton::MAX : *found;
}

bool BrakkaRandomAI::WantsToAnswer() {
    eButton answer = Answer();
    if (answer == eButton::MAX || m_balanceInfo.m_DEBUG_disableReactionDecisions) return false;
    const GAMEPLAY_VARIABLES& n = RingNumbers();
    int level = Exchange().Answers() > 0 ? n.AIRevOfReversalLevel : n.AIReversalLevel;
    if (Fight::Current().setup.playerLevel < level || RingMatch::Current()->IsAmongFirst()) return false;
    // A throw can't end the fight, but the player's answer to the AI's answer might.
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
