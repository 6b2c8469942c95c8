#include "fight/ring/RingExchange.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/FightTypes.h"
#include "fight/camera/SpecialCamera.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/MoveSetScriptZELT.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/fighter/RobotConfig.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/FightNames.h"
#include "fight/match/GameStateMachine.h"
#include "fight/moves/FightTables.h"
#include "fight/moves/ZELTMoveData.h"
#include "fight/ring/ClipAt.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveInfo.h"
#include "fight/ring/RingHost.h"
#include "fight/ring/RingKind.h"
#include "fight/ring/RingLesson.h"
#include "fight/ring/RingTuning.h"
#include "fight/ring/StolenMove.h"
#include "fight/ring/games/QTEMeter.h"
#include "robots/CharacterDetails.h"
#include "ui/events/FightEffectEvents.h"
#include "ui/events/FightSoundEvents.h"

using Ability = eAbilityCategoryType;
using Trigger = eAbilityTriggerType;

namespace {

constexpr float FightsFrom = 0.25f;  // least metres between the robots after a hold, beyond `ControlsScript::Room`
constexpr float Seen = 0.35f;        // seconds that the player needs to read a word on the screen
constexpr float Surprise = 0.3f;     // seconds in which a press still belongs to what came before the hold
// Seconds at the end of a special move in which the screen shows what the taps were worth.
constexpr float TapsShown = 0.7f;

bool Has(const ControlsScript& robot, Ability ability) {
    return bool(robot.Robot().ContenderRef()->GetAbilityByCategory(ability));
}

// Whether the held robot has no way out, because an ability of the holder forbids answers or has dazed it.
bool IsIrreversible(const ControlsScript& holder, const Card& card) {
    const Contender& robot = *holder.Robot().ContenderRef();
    bool hasDazed =
        robot.GetAbilityActive(eCharacterAbility::STUN) || robot.GetAbilityActive(eCharacterAbility::STUN_LOW_HEALTH);
    if (hasDazed || Has(holder, Ability::NO_REVERSE_ALL)) return true;
    switch (card.m_specialTier) {
        case eCardTier::SP_CHARGE:
            return Has(holder, Ability::NO_REVERSE_CHARGE);
        case eCardTier::SP_SHARED:
            return Has(holder, Ability::NO_REVERSE_SPECIAL);
        case eCardTier::SP_SIGNATURE:
            return Has(holder, Ability::NO_REVERSE_SIGNATURE);
        default:
            return false;
    }
}

// The damage that the victim's clip of a special move deals by itself, as a factor on the performer's damage.
float DamageOfClip(const AnimationController& robot, CharacterState move) {
    const ZELTDeckObject* entry = robot.robotConfiguration->m_CurrentDeck.Find(move);
    const ZELTMoveData* data =
        entry && entry->m_ReactionStateInfo
            ? FightTables::Current().m_MoveDataCollection->GetMoveDataByName(entry->m_ReactionStateInfo->m_MoveName)
            : nullptr;
    float sum = 0;
    if (data)
        for (const AnimationEventDetail& event : data->m_EventList)
            if (event.eventName == "SpecialMoveDamage") sum += ParseFloat(event.param) / 100;
    return sum * SpecialMoves::GetDamageMultiplierBaseOnSPReaction(States::ReactionTo(move));
}

}  // namespace

void RingExchange::Begin(ControlsScript& holder, const Card& card) { StartRoutine("Exchange", Run(&holder, card)); }

void RingExchange::Step(float seconds) {
    if (window_ > 0 && !match_->Lesson().IsAsking()) window_ -= seconds;
    heldFor_ += seconds;
    // In the player's first ring fights the mini-games run slower, except in a hold that hurts as long as it lasts.
    bool isSlow = game_ && match_->IsAmongFirst() && game_->type != QTEGame::EventType::SUBMISSION;
    if (game_) game_->Step(isSlow ? seconds * RingTuning::Now().firstPace : seconds);
}

float RingExchange::PriceOf(const Card& answer) const { return answer.m_cost * RingTuning::Now().answerShare; }
bool RingExchange::CanAnswer(const ControlsScript& robot, const Card& answer, const Card& held) const {
    return MoveRelation::Answers(answer, held) && robot.Energy().CanPay(PriceOf(answer));
}
// The screen tells the player to end the fight now, so an opponent that staggers without health can't answer any more.
bool RingExchange::IsEnd(const ControlsScript& holder) const {
    bool isHeld = holder_ == &holder;
    return match_->Kind().goal && holder.IsPlayer() && holder.Other().IsBeaten() &&
           (isHeld ? isEnd_ : holder.Other().IsDazed());
}
bool RingExchange::HasAnswer(const ControlsScript& robot, const Card& held) const {
    if (IsEnd(robot.Other()) || IsIrreversible(robot.Other(), held)) return false;
    if (AnswersByItself(robot)) return true;
    for (eButton button : {eButton::MOVE_1, eButton::MOVE_2, eButton::MOVE_3})
        if (const Card* card = robot.CardOf(button); card && CanAnswer(robot, *card, held)) return true;
    return false;
}

// An ability answers holds by itself, even without energy. If both robots have it, that ends after a few answers.
bool RingExchange::AnswersByItself(const ControlsScript& robot) const {
    constexpr int Most = 4;
    return Has(robot, Ability::AUTO_REVERSE_ALL) && (!IsOn() || answers_ < Most);
}
// Answers with the dearest card that the robot can pay, or with the cheapest if it can pay none.
void RingExchange::AnswerByItself() {
    for (eButton button : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1}) {
        const Card* card = held_->CardOf(button);
        if (!card || card->IsDecider() || !MoveRelation::Answers(*card, card_)) continue;
        if (!answer_ || CanAnswer(*held_, *card)) answer_ = button;
    }
}

// The balancing values can say that nobody can answer a holder who has called a team mate.
bool RingExchange::HasWayOut() const {
    bool isTagSure = partner_ && MoveRelation::GetReversalTierFor(eCardTier::TAG_TRANSITION) == eCardTier::NONE;
    return !isTagSure && !IsEnd(*holder_) && !IsIrreversible(*holder_, card_);
}

bool RingExchange::Takes(ControlsScript& robot, eButton button) {
    if (game_) {
        bool isForHands = button == eButton::TAP || IsCard(button);
        if (robot.IsPlayer() && isForHands) Tap();
        return true;
    }
    if (holder_ == &robot && button == eButton::TAG) CallPartner();
    if (held_ != &robot || robot.Role() != eRingRole::Held) return IsOn() && QTEventManager::IsActive();
    const Card* card = IsCard(button) ? robot.CardOf(button) : nullptr;
    if (heldFor_ < Surprise) return true;
    // The held robot has one try: any press that doesn't answer ends the window. Beginners may try again.
    bool isLearning = match_->IsAmongFirst() || match_->Lesson().IsOn(), isStruggling = !isLearning;
    bool isGuessed = !isLearning && windowLength_ + overlap_ - window_ < RingTuning::Now().reflex;
    if (!IsAsking()) isTooEarly_ = isTooEarly_ || (!answer_ && !isLearning && (card || isStruggling));
    else if (isGuessed) isTooEarly_ = true, window_ = 0;
    else if (card && CanAnswer(robot, *card)) answer_ = button, window_ = 0;
    else if (isStruggling) window_ = 0;
    return true;
}
void RingExchange::Tap() {
    if (game_) game_->Tap();
}
void RingExchange::Swipe(ANALOG_STATE direction) {
    if (game_) game_->Swipe(direction);
}
Routine RingExchange::Ended() {
    co_await Until([this] { return !game_ || game_->IsOver(); });
}

Routine RingExchange::Run(ControlsScript* holder, Card card) {
    isEnd_ = IsEnd(*holder);
    holder_ = holder, held_ = &holder->Other(), card_ = card;
    for (ControlsScript* robot : {holder_.Get(), held_.Get()}) {
        robot->StopRoutine("Move");
        robot->Push(0, 0.1f);
    }
    answers_ = 0, partner_ = nullptr, isForCharge_ = card.m_specialTier == eCardTier::SP_CHARGE;
    co_await Hold();
    while (answer_) {
        Turn();
        co_await Hold();
    }
    co_await Finish();
    game_.reset(), isPinning_ = false;
    holder_ = nullptr, held_ = nullptr;
}

Routine RingExchange::Hold() {
    answer_.reset(), isTooEarly_ = hasOpened_ = false, window_ = heldFor_ = 0;
    ++held_->tally.held;
    if (answers_ > 0) {
        const MoveInfo& turn = MoveLookUpInfo::GetReverseMoveForCard(card_);
        Pose(turn, eRingRole::Holding, eRingRole::Held, 0.12f);
        Place(turn.distance, 0.15f);
        co_await Seconds(turn.Seconds());
    }
    const MoveInfo& hold = MoveLookUpInfo::GetLoopMoveForCard(card_);
    Pose(hold, eRingRole::Holding, eRingRole::Held, 0.15f);
    Place(hold.distance, 0.15f);
    const RingTuning& n = RingTuning::Now();
    // If no robot of the player is held and the holder can't call a team mate, there is nothing to decide, so the time
    // is short.
    bool takesTime = held_->IsPlayer() || CanCallPartner();
    co_await Seconds(n.grasp + Random::Game.Range(0.0f, takesTime ? n.graspMore : n.grasp));
    OpenWindow();
    if (held_->IsPlayer() && !HasWayOut()) co_await Seconds(Seen);
    co_await Until([this] { return window_ <= 0; });
}

namespace {
constexpr Trigger Begins[] = {Trigger::INIT_CHARGE, Trigger::INIT_SHARED_SP, Trigger::INIT_SIGNATURE,
                              Trigger::INIT_SUPER};
constexpr Trigger Succeeds[] = {Trigger::CHARGE_SUCESS, Trigger::SHARED_SP_SUCCESS, Trigger::SIGNATURE_SUCCESS,
                                Trigger::SUPER_SUCCESS};
Trigger OfTier(const Trigger (&tiers)[4], const Card& card) {
    int tier = int(card.m_specialTier) - int(eCardTier::SP_CHARGE);
    return tier >= 0 && tier < 4 ? tiers[tier] : Trigger::NONE;
}
}  // namespace

// Starts abilities that wait for this card: at the answer window those of the holder, later those of both robots.
void RingExchange::RaiseBegin(bool atWindow) const {
    constexpr float AtWindow = 3;  // seconds that the abilities last, unless the card's clip says otherwise
    AnimationController &holder = holder_->Robot(), &held = held_->Robot();
    Contender& robot = *holder.m_ContenderRef;
    const AnimationInfo* move = atWindow ? nullptr : holder.Info(card_.m_state);
    const ClipRecord* clip = move ? holder.myMoveSet->GetAnimationData(move->animName) : nullptr;
    float seconds = clip ? std::floor(clip->length) : AtWindow;
    robot.CheckSignatureMoveAbilityTriggerZELT(holder.playerNum, card_.m_state, true, atWindow, seconds);
    for (Trigger trigger : {Trigger::INIT_ALL, OfTier(Begins, card_)}) {
        robot.CheckForAbilityTriggers(holder.playerNum, trigger, false, seconds, atWindow);
        if (!atWindow) held.m_ContenderRef->CheckForAbilityTriggers(held.playerNum, trigger, true, seconds);
    }
}

void RingExchange::OpenWindow() {
    const RingTuning& n = RingTuning::Now();
    RaiseBegin(true);
    bool hasAnswer = HasAnswer(*held_, card_);
    held_->tally.couldAnswer += hasAnswer, held_->tally.early += hasAnswer && isTooEarly_;
    if (!HasWayOut()) {
        if (held_->IsPlayer()) held_->Tell("k_REVERSE_BLOCKED", 3);
        return;
    }
    if (AnswersByItself(*held_)) return AnswerByItself();
    if (!hasAnswer || isTooEarly_) return;
    const MOVE_DATA& usual = GameVariables::Instance().MoveData;
    windowLength_ = held_->IsPlayer() && match_->IsAmongFirst() ? n.firstWindow : usual.WINDOW_DURATION_TIME;
    overlap_ = float(usual.LOOP_OVERLAP_FRAMES) / 30;  // frames of a clip, 30 a second
    window_ = windowLength_ + overlap_, hasOpened_ = true;
}

void RingExchange::CloseWindowSoon() {
    if (!CanCallPartner()) window_ = std::min(window_, Seen);
}

void RingExchange::Turn() {
    eButton button = *answer_;
    card_ = *held_->CardOf(button);
    held_->PayFor(button, PriceOf(card_));
    ++held_->tally.answered;
    held_->Tell(eGameplayAction::REVERSAL);
    FightEffectEvents::OnSetBigScreenTextEvent(FightNames::GetGameplayActionName(eGameplayAction::REVERSAL), 1.2f);
    std::swap(holder_, held_);
    held_->EndHitStreak();
    ++answers_, partner_ = nullptr;
    FightSoundEvents::OnPlayVO(answers_ > 1 ? "Reversals_Double" : "Reversals", 0);
}

Routine RingExchange::Finish() {
    float more = 1 + GameVariables::Instance().CardDamageVariables.m_DamageIncPerReversal * float(answers_);
    more *= match_->Heat();
    if (answers_ > 0 && isForCharge_) more *= RingTuning::Now().answerForce;
    bool isCharge = card_.m_specialTier == eCardTier::SP_CHARGE;
    bool givesUp = isCharge ? isEnd_ : card_.IsSubmission() || held_->IsBeaten();
    ++holder_->tally.done;
    if (partner_ && holder_->Role() == eRingRole::Holding) co_await Tandem(partner_);
    RaiseBegin(false);
    if (holder_->IsPlayer()) holder_->Robot().specials.ReportSpecialDone(card_.m_specialTier, answers_ > 0);
    if (card_.IsDecider()) co_await ThrowOut();
    else if (match_->Kind().hasSubmissions && givesUp) co_await Submit();
    else if (isCharge) co_await Throw(more);
    else co_await Special(more);
}

// Plays a special move as a scene. The player taps for more damage, or for less if the player's robot is hit.
Routine RingExchange::Special(float factor) {
    AnimationController &performer = holder_->Robot(), &victim = held_->Robot();
    CharacterState move = card_.m_state, reaction = States::ReactionTo(move);
    const AnimationController& owner = card_.isStolenSignature ? victim : performer;
    StolenMove clips;  // empty names: the usual clips of the move
    if (card_.isStolenSignature) clips = StolenMove::Learn(performer, victim, move);
    // The card's damage already includes the performer's bonuses, which the hits in the clip would add again.
    float byClip = DamageOfClip(owner, move) * performer.ContenderRef()->EnhancementOfBlow(move);
    if (card_.isStolenSignature) byClip *= performer.CharacterDetailsRef()->SkillFactor(move);
    performer.specials.specialFactor =
        byClip > 0 ? card_.GetDamage(Card::Part::Move, *performer.ContenderRef()) * factor / byClip : 1;
    performer.specials.SoundBegin(move);
    GameStateMachine::SetState(ZELTGameState::Special);
    Place(std::max(performer.Info(move)->hitDist - holder_->Room(), 0.0f), 0.1f);
    holder_->Show(eRingRole::Performing, move, clips.action, 0.15f);
    held_->Show(eRingRole::Performing, reaction, clips.reaction, 0.15f);
    performer.specials.FilmSpecial(move, owner.specials.MoveName(move));
    if (card_.isStolenSignature)  // else the arena's screens name the performer's own move
        FightEffectEvents::OnSetBigScreenTextEvent(owner.specials.MoveName(move), 2.4f);
    QTEventManager::Instance().StartSpTapping(move, performer.PlayerType());
    co_await ClipAt(&performer, performer.myMoveSet->clips.Current()->length - TapsShown);
    victim.specials.TakeTaps();
    QTEventManager::Instance().StopSpTapping(false);
    co_await ClipAt(&performer, 99);
    if (SpecialCamera* camera = performer.MySPCam()) camera->SetSPCamState(eSpCameraState::None_);
    FightSoundEvents::OnSpecialAudio(false, 0.5f);
    GameStateMachine::SetState(ZELTGameState::Fight_With_AI);
    bool isLying = victim.Info(reaction)->nextState == CharacterState::GetUp;
    if (MayPin()) co_await Pin();
    else if (match_->Kind().hasSubmissions && held_->IsBeaten()) co_await Submit();
    else ReportSuccess(), StandApart(isLying);
}

// Starts the abilities that wait for the success of this card. A pin comes first, because it would use up their time.
void RingExchange::ReportSuccess() {
    ZELTHealthManager::EndSureCritical(*holder_->Robot().ContenderRef(), card_.m_state);
    if (answers_ > 0) holder_->Raise(Trigger::REVERSE_SUCCESS);
    if (Trigger own = OfTier(Succeeds, card_); own != Trigger::NONE) holder_->Raise(own);
    if (card_.m_specialTier > eCardTier::SP_CHARGE) holder_->Raise(Trigger::SPECIAL_SUCCESS);
    if (card_.m_isWeaponMove) holder_->Raise(Trigger::NODQ_SUCCESS);
    holder_->Raise(Trigger::HIT_SUCCESS);
    AnimationController& performer = holder_->Robot();
    performer.m_ContenderRef->CheckSignatureMoveAbilityTriggerZELT(performer.playerNum, card_.m_state, false, false,
                                                                   -1);
    performer.abilities.RaiseDue();
    ReportHits();
}

// Starts abilities that have waited for the end of the hold. Each robot may have been the holder.
void RingExchange::ReportHits() {
    for (ControlsScript* robot : {holder_.Get(), held_.Get()}) robot->Robot().abilities.RaiseSaved();
}

// Ends the hold of a charge with a throw, whose strength depends on a mini-game. A beaten robot is thrown at once.
Routine RingExchange::Throw(float factor) {
    const MoveInfo& move = MoveLookUpInfo::GetSuccessMoveForCard(card_);
    AnimationController &performer = holder_->Robot(), &victim = held_->Robot();
    const Contender& own = *performer.ContenderRef();
    bool mayBeCritical = true;  // not if the player misses the zone, nor against a player who hits it
    if (move.bHasDamageBarQTE && !held_->IsBeaten()) {
        float better = own.rating - victim.ContenderRef()->rating;
        bool isHeld = held_->IsPlayer();
        QTEMeter& bar = Play(QTEMeter::OfDamageBar(move.damageBarDuration, isHeld ? -better : better, isHeld));
        co_await Ended();
        factor *= bar.DamageFactor();
        mayBeCritical = bar.IsHit() != isHeld;
        co_await Seconds(RingNumbers().POST_PIN_DELAY);
    }
    holder_->Show(eRingRole::Performing, move.state, {}, 0.1f);
    co_await ClipAt(&performer, performer.HitFrameTime());
    game_.reset();
    performer.blows.StopInBlow(0.15f);
    Blow blow(performer, card_.GetDamage(Card::Part::Move, own) * factor);
    blow.mayBeCritical = mayBeCritical;
    victim.m_HealthManager->DamageMe(blow);
    if (mayBeCritical) ZELTHealthManager::EndSureCritical(own, move.state);  // the card of a charge names no state
    held_->Show(eRingRole::Performing, States::ReactionTo(move.state));
    victim.myMoveSet->clips.Advance(1e-4f);
    held_->Push(-1.2f, 0.3f);
    bool isPinned = held_->IsBeaten() && MayPin();
    if (!isPinned) ReportSuccess();
    co_await ClipAt(&victim, 0.9f);
    if (isPinned) co_await Pin();
    else StandApart(true);
}

void RingExchange::Pose(const MoveInfo& move, eRingRole holder, eRingRole held, float fade) {
    holder_->Show(holder, move.state, move.clip, fade);
    held_->Show(held, move.opponentState, move.opponentClip, fade);
}

void RingExchange::Place(float distance, float seconds) {
    holder_->Push(holder_->Distance() - holder_->Room() - distance, seconds);
}

void RingExchange::StandApart(bool isHeldLying) {
    holder_->Rest();
    Place(std::max(holder_->Distance() - holder_->Room(), FightsFrom), 0.2f);
    if (isHeldLying) held_->StandUp();
    else held_->Rest();
}

void RingExchange::Hurt(float points, bool isBlow) {
    AnimationController& robot = held_->Robot();
    Blow blow(holder_->Robot(), 0);
    blow.damage = points;
    blow.mayBeCritical = blow.showsItsDamage = isBlow;
    robot.m_HealthManager->DamageMe(blow);
}
