#include "fight/ring/RingHands.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/games/QTECircle.h"
#include "fight/ring/games/QTEMatch.h"
#include "fight/ring/games/QTEMeter.h"

static constexpr float InLastMoment = 0.07f;

RingHands::Person RingHands::OfSkill(float s) {
    Person person;
    person.guard = 0.15f + 0.45f * s, person.parry = 0.25f * s * s, person.care = 0.2f + 0.7f * s;
    person.pause = 1.0f - 0.65f * s, person.chain = 0.4f + 0.4f * s, person.beside = 0.045f - 0.03f * s;
    person.reads = 0.2f + 0.7f * s, person.sees = 0.55f - 0.25f * s;
    return person;
}

float RingHands::Later() { return std::max(0.12f, person_.sees * (1 + 0.25f * Spread())); }

void RingHands::Update() {
    if (!own_) own_ = Get<ControlsScript>();
    RingMatch* match = RingMatch::Current();
    if (!match || match->IsDecided() || Time::Delta() <= 0 || (own_ != &match->Player() && own_ != &match->Opponent()))
        return;
    if (QTEventManager::IsActive() && chance_.Chance(0.08f)) QTEventManager::DoAsAsked();
    if (match->Exchange().Game()) return PlayGame();
    game_ = nullptr;
    if (!person_.fights) return;
    WatchHold();
    Fight();
}

void RingHands::Fight() {
    WatchBlows();
    if (own_->Role() == eRingRole::Striking) return GoOn();
    chain_ = 0;
    if (heldFor_ >= 0) return HoldHeavyKey();
    if (guardFor_ <= 0 && own_->Role() == eRingRole::Free && (pause_ -= Time::Delta()) <= 0) Decide();
}

// Holds the arm back until that means a charge.
void RingHands::HoldHeavyKey() {
    heldFor_ += Time::Delta();
    if (own_->Role() == eRingRole::Free && heldFor_ < ControlsScript::UntilCharge) return own_->DrawBack(true);
    if (own_->Role() == eRingRole::Free) own_->Press(eButton::CHARGE);
    heldFor_ = -1;
}

void RingHands::GoOn() {
    if (own_->Chain() != chain_) {
        chain_ = own_->Chain();
        goesOnIn_ = chance_.Chance(person_.chain) ? 0.22f + 0.05f * Spread() : -1;
    }
    if (goesOnIn_ < 0 || (goesOnIn_ -= Time::Delta()) >= 0) return;
    eButton card = eButton::MAX;
    bool hasHit = own_->Other().Role() == eRingRole::Reeling;
    if (hasHit && Affordable(card) && chance_.Chance(person_.reads / 2)) return own_->Press(card);
    own_->Press(chain_ > 1 && person_.knowsAll && chance_.Chance(0.35f) ? eButton::RIGHT_SWIPE : eButton::TAP);
}

void RingHands::WatchBlows() {
    const ControlsScript& other = own_->Other();
    if (own_->Role() == eRingRole::Held) guardIn_ = strikeIn_ = -1;
    bool isAttacked = other.Role() == eRingRole::Striking || other.Role() == eRingRole::Gripping;
    if (isAttacked && other.Blows() != seenBlow_) {
        bool isGrip = other.Role() == eRingRole::Gripping;
        if (other.Playing().IsCharge() && chance_.Chance(person_.reads)) strikeIn_ = Later();
        else if (chance_.Chance(isGrip ? std::min(person_.guard * 1.3f, 0.9f) : person_.guard))
            guardIn_ = std::max(Later(), chance_.Chance(person_.parry) ? other.LandsIn() - InLastMoment : 0);
    }
    seenBlow_ = isAttacked ? other.Blows() : -1;
    bool isOpen = other.Role() == eRingRole::Reeling || other.Role() == eRingRole::Open;
    if (own_->HasJustGuarded() && guardFor_ > 0 && isOpen) guardFor_ = 0.001f, pause_ = 0;
    if (strikeIn_ >= 0 && (strikeIn_ -= Time::Delta()) < 0) own_->Release(eButton::BLOCK), own_->Press(eButton::TAP);
    if (guardIn_ >= 0 && (guardIn_ -= Time::Delta()) < 0) own_->Press(eButton::BLOCK), guardFor_ = 0.55f;
    if (guardFor_ > 0 && (guardFor_ -= Time::Delta()) <= 0) own_->Release(eButton::BLOCK);
}

void RingHands::WatchHold() {
    const RingExchange& exchange = RingMatch::Current()->Exchange();
    bool isAsked = exchange.IsAsking() && exchange.Held() == own_;
    if (isAsked && !sawHold_) answerIn_ = own_->Health() < 0.25f || chance_.Chance(person_.answer) ? Later() : -1;
    sawHold_ = isAsked;
    if (answerIn_ < 0 || (answerIn_ -= Time::Delta()) >= 0) return;
    for (eButton button : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1})
        if (const Card* card = own_->CardOf(button); card && exchange.CanAnswer(*own_, *card))
            return own_->Press(button);
}

void RingHands::PlayGame() {
    RingExchange& exchange = RingMatch::Current()->Exchange();
    bool isNew = std::exchange(game_, exchange.Game()) != exchange.Game();
    if (auto* meter = exchange.GameAs<QTEMeter>()) {
        if (isNew) mark_ = meter->HasZone() ? meter->Zone() + Spread() * person_.beside * meter->Speed() : 0.4f;
        if (meter->Marker() >= mark_) exchange.Tap();
    } else if (auto* circle = exchange.GameAs<QTECircle>()) {
        if (isNew || circle->IsResting()) mark_ = circle->Target() + Spread() * person_.beside * circle->Speed();
        if (!circle->IsResting() && circle->Radius() <= mark_) exchange.Tap();
    } else if (auto* match = exchange.GameAs<QTEMatch>()) {
        if (isNew) nextArrow_ = 0.5f;
        if ((nextArrow_ -= Time::Delta()) > 0 || match->IsBlocked()) return;
        nextArrow_ = 0.25f + 0.3f * person_.sees * (1 + 0.25f * Spread());
        bool isWrong = chance_.Chance(person_.beside);
        exchange.Swipe(isWrong ? ANALOG_STATE::NULL_ : match->Wanted());
    } else if (chance_.Chance(0.1f)) {
        exchange.Tap();
    }
}

// The dearest card that the robot can pay and the other one can't answer. With little `care`, it may be able to.
const Card* RingHands::Affordable(eButton& button) {
    const RingExchange& exchange = RingMatch::Current()->Exchange();
    const Card* best = nullptr;
    for (eButton one : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1}) {
        const Card* card = own_->CardOf(one);
        if (!card || !own_->CanPay(*card)) continue;
        if (!exchange.HasAnswer(own_->Other(), *card) || !chance_.Chance(person_.care)) best = card, button = one;
    }
    return best;
}

void RingHands::Decide() {
    pause_ = person_.pause * chance_.Range(0.5f, 1.5f);
    eButton card = eButton::MAX;
    eRingRole other = own_->Other().Role();
    if (other >= eRingRole::Down && chance_.Chance(person_.reads)) return;
    bool isGuarding = other == eRingRole::Guarding;
    bool isWasted = isGuarding && chance_.Chance(person_.reads);
    if (Affordable(card) && !isWasted && chance_.Chance(0.6f)) return own_->Press(card);
    if (!person_.knowsAll) return own_->Press(eButton::TAP);
    if (chance_.Chance(isGuarding ? person_.reads : person_.charge)) return void(heldFor_ = 0);
    float draw = chance_.Value();
    if (draw < 0.08f) return own_->Press(eButton::DASH_BACK);
    if (draw < 0.14f && own_->Other().Role() != eRingRole::Free) return own_->Press(eButton::TAUNT);
    own_->Press(draw < 0.3f ? eButton::RIGHT_SWIPE : eButton::TAP);
}

void WaitingHands::Created() {
    using Notice = PanelGameNotificationEvents;
    constexpr int Opponent = 2;
    Notice::OnWordEvent.Add(this, [this](int side, const std::string& word, bool) {
        bool isCharge = word.starts_with(Localize("k_RING_CHARGE")) || word == Localize("k_RING_FEINT");
        if (side == Opponent && isCharge && !way_.watchesArms) Read(way_.leaps ? eButton::DASH_BACK : eButton::TAP);
    });
    Notice::OnOpenEvent.Add(this, [this](int side, float) {
        if (side == Opponent && way_.strikesOpen) Read(eButton::RIGHT_SWIPE);
    });
}

void WaitingHands::Read(eButton answer) {
    constexpr float Wavers = 0.07f;  // seconds
    if (chance_.Chance(way_.heeds)) answer_ = answer, actsIn_ = way_.sees + chance_.Range(-Wavers, Wavers);
}

void WaitingHands::Fight() {
    own_->Guard(false);
    const ControlsScript& other = own_->Other();
    bool isArmBack = other.IsWindingUp() || other.IsDrawnBack();
    if (way_.watchesArms && isArmBack && !sawArm_) Read(eButton::TAP);
    sawArm_ = isArmBack;
    bool isEnd = RingMatch::Current()->CanEnd() && other.IsDazed();
    if (isEnd && own_->Role() == eRingRole::Guarding && answer_ == eButton::MAX) Read(eButton::CHARGE);
    eButton card = eButton::MAX;
    bool hasHit = own_->Role() == eRingRole::Striking && other.Role() == eRingRole::Reeling;
    if (way_.playsCards && hasHit && Affordable(card)) own_->Press(card);
    if (answer_ != eButton::MAX && (actsIn_ -= Time::Delta()) < 0) own_->Press(std::exchange(answer_, eButton::MAX));
}

void BlindHands::Update() {
    RingMatch* match = RingMatch::Current();
    auto* own = Get<ControlsScript>();
    if (!match || match->IsDecided() || Time::Delta() <= 0 || !own) return;
    if (Get<RingHands>() && match->Exchange().Game()) return;
    if (chance_.Chance(0.15f)) {
        match->Exchange().Tap();
        if (QTEventManager::IsActive()) QTEventManager::Instance().ReceiveInputs(eGestureEventTypes::Tap);
    }
    if (++frame_ % pace_) return;
    own->Release(eButton::BLOCK);  // the guard stays up until the next press
    own->Press(row_.empty() ? eButton(chance_.Range(0, int(eButton::TAG)))
                            : row_[std::size_t(frame_ / pace_) % row_.size()]);
}
