#include "screens/fight/ring/PanelGameSpecial.h"

#include <algorithm>
#include <cmath>
#include <glm/glm.hpp>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/fighter/AnimationController.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/MoveMapBase.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/view/FightEye.h"
#include "screens/fight/WordsOffBodies.h"
#include "ui/events/FightSoundEvents.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelGameSpecialObject);
LAYOUT_CLASS(PanelGameSpecial);

namespace {

constexpr eButton Cards[] = {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1};  // the cheapest card first
constexpr const char* Icons[] = {"SpecialStrike", "SpecialSmash", "SpecialAerial"};
constexpr float Lit = 1, Unsure = 0.7f, Dimmed = 0.25f;
const Color Calls{1, 0.8f, 0.2f}, Warns{1, 0.42f, 0.36f};

// The icon of a card. In matches that are decided by holds, cards that hold have a different icon from cards that
// strike.
const char* IconOf(const Card& card, std::size_t tier) {
    if (card.IsDecider()) return "SpecialThrow";
    if (!RingMatch::Current()->Kind().hasSubmissions) return Icons[tier];
    return card.IsSubmission() ? "SpecialHold" : "SpecialStrike";
}

std::string NameOfCard(const Card& card, const ControlsScript& robot) {
    if (card.IsDecider()) return Localize("k_RING_THROW_OUT");
    return (card.isStolenSignature ? robot.Other() : robot).Robot().specials.MoveName(card.m_state);
}

// In matches with a clock, only throwing the opponent out of the ring wins before time is up. Once the opponent has no
// health left, other cards are useless.
constexpr eButton ThrowsOut = eButton::MOVE_2;
bool IsInVain(const Card& card) {
    const RingMatch& match = *RingMatch::Current();
    return match.Kind().clock && match.Opponent().IsBeaten() && !card.IsDecider();
}

constexpr const char* WeakOut = "k_RING_WEAK_OUT";
struct Goal {
    const char* text = nullptr;
    bool isGood = true;  // the text is good news for the player
};
Goal GoalOf(const RingMatch& match) {
    constexpr float LastSeconds = 10, SecondsShown = 3;
    if (match.IsChanging()) return {};
    const RingKind& kind = match.Kind();
    const ControlsScript &robot = match.Player(), &other = match.Opponent();
    bool isEnd = kind.goal && other.IsBeaten(), isAhead = robot.Health() > other.Health();
    if (match.CanEnd() && other.IsDazed()) return {kind.goal};
    if (kind.clock && match.Clock() <= LastSeconds && match.Clock() > LastSeconds - SecondsShown)
        return {isAhead ? "k_RING_TIME_AHEAD" : "k_RING_TIME_BEHIND", isAhead};
    if (isEnd && !match.CanEnd()) return {"k_RING_SOON"};
    if (match.IsLadderUp()) return {isAhead ? "k_RING_CLIMB" : "k_RING_CLIMBS", isAhead};
    if (kind.hasLadder && other.IsBeaten()) return {"k_RING_TO_LADDER"};
    bool isWeak = !isEnd && other.IsWeak();
    if (isWeak && kind.hasPins && match.CanGrab(eButton::MOVE_3)) return {"k_RING_WEAK"};
    const Card* throwsOut = kind.clock ? robot.CardOf(ThrowsOut) : nullptr;
    if (isWeak && throwsOut && robot.CanPay(*throwsOut) && !other.StandsInGuard()) return {WeakOut};
    if (robot.IsBeaten() && (kind.hasPins || kind.hasSubmissions)) return {"k_RING_OWN_END", false};
    return {};
}

// The price of the cheapest card that would answer the hold, or 0 if none would.
float PriceOfAnswer(const RingExchange& exchange) {
    float least = 0;
    for (eButton button : Cards) {
        const Card* card = exchange.Held()->CardOf(button);
        if (!card || !MoveRelation::Answers(*card, exchange.HeldWith())) continue;
        float price = exchange.PriceOf(*card);
        least = least > 0 ? std::min(least, price) : price;
    }
    return least;
}
bool HasAnswer(const RingExchange& exchange) { return exchange.HasAnswer(*exchange.Held(), exchange.HeldWith()); }

const char* WordOfHeld(const RingExchange& exchange) {
    if (exchange.Window() > 0) return "k_RING_ANSWER";
    if (!exchange.HasWayOut()) return "k_REVERSE_BLOCKED";
    // In matches with a clock, energy is lost all the time. So the text doesn't blame the player for having too little.
    bool runsDry = RingMatch::Current()->Kind().clock;
    if (!HasAnswer(exchange)) return runsDry ? "k_RING_CAUGHT" : "k_RING_EMPTY";
    if (exchange.IsTooEarly()) return "k_RING_EARLY";
    return exchange.IsTooLate() ? "k_RING_LATE" : "k_RING_HELD";
}
const char* WordOfHolder(const RingExchange& exchange) {
    if (exchange.CanCallPartner()) return "k_RING_CALL_PARTNER";
    bool letsItHappen = RingMatch::Current()->Lesson().IsOn();
    return !exchange.IsTooLate() && !letsItHappen && HasAnswer(exchange) ? "k_RING_MAY_ANSWER" : "k_RING_HOLDING";
}

}  // namespace

void PanelGameSpecialObject::InitSpecial(eButton map, const ControlsScript& robot) {
    map_ = map, light_ = Lit;
    auto tier = std::size_t(std::ranges::find(Cards, map) - Cards);
    const Card* card = robot.CardOf(map);
    Object().SetActive(card);
    if (!card) return;
    isStolen_ = card->isStolenSignature;
    Color color = tier < cardColor.size() ? cardColor[tier] : Color::White;
    for (auto* sprite : {&spriteButton, &spriteGlow, &spriteFill}) (*sprite)->SetColor(color);
    spriteIcon->SetSprite(IconOf(*card, tier));
    labelName->SetText(NameOfCard(*card, robot));
}

void PanelGameSpecialObject::UpdateSpecial(const ControlsScript& robot) {
    const Card* card = robot.CardOf(map_);
    if (!card) return;
    if (card->isStolenSignature != isStolen_) InitSpecial(map_, robot);
    const RingExchange& exchange = RingMatch::Current()->Exchange();
    bool isHeld = robot.Role() == eRingRole::Held;
    // The player can't play a card while the robot can't act or is already gripping the opponent.
    bool isHelpless = robot.LooksOpen() || robot.Role() == eRingRole::Reeling || robot.Role() == eRingRole::Gripping;
    bool isFree = robot.Role() < eRingRole::Away && !isHelpless && !robot.Other().StandsFirm() &&
                  !RingMatch::Current()->IsChanging() && !RingMatch::Current()->IsLadderUp();
    bool isReady = isHeld ? exchange.CanAnswer(robot, *card) && exchange.Window() > 0
                          : isFree && robot.CanPay(*card) && !IsInVain(*card);
    bool isAsked = isReady && !isHeld && card->IsDecider() && robot.Other().IsBeaten();
    objScale->transform.SetLocalScale(glm::vec3(isAsked ? 1.08f + 0.08f * float(std::sin(Time::Unscaled() * 9)) : 1));
    ShowPrice(isHeld ? exchange.PriceOf(*card) : card->m_cost, robot.Energy().Value(),
              !isHeld || MoveRelation::Answers(*card, exchange.HeldWith()));
    spriteReversalFill->SetFill(isHeld && isReady ? exchange.Window() : 0);
    // A decisive throw takes longer and can be guarded, unless the opponent is weak.
    bool isSlow = !isHeld && card->IsDecider() && !robot.Other().IsWeak();
    bool isAnswer = isHeld && MoveRelation::Answers(*card, exchange.HeldWith());
    SetActive(labelNote, isSlow || isAnswer);
    labelNote->SetText(Localize(isAnswer ? "k_RING_TO_ANSWER" : "k_RING_SLOW"));
    float light = !isReady ? Dimmed : isSlow ? Unsure : Lit;
    if (std::exchange(light_, light) == light) return;
    SetActive(spriteGlow, light == Lit);
    for (auto* sprite : {&spriteButton, &spriteIcon}) (*sprite)->SetAlpha(light);
}

void PanelGameSpecialObject::ShowPrice(float price, float energy, bool isOfUse) {
    labelCost->SetText(isOfUse ? std::to_string(int(std::ceil(price))) : "");
    spriteFill->SetFill(!isOfUse ? 0 : price > 0 ? std::min(1.0f, energy / price) : 1);
}

void PanelGameSpecialObject::OnButton_Select() {
    if (RingMatch* match = RingMatch::Current()) Press(match->Player(), map_);
}

void PanelGameSpecialObject::Press(ControlsScript& robot, eButton card) {
    if (RingMatch::Current()->IsChanging()) return;
    if (RingMatch::Current()->Lesson().IsReading()) return;
    FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Button_Special", false, 0);
    bool isFree = robot.Role() < eRingRole::Holding;
    const Card* played = robot.CardOf(card);
    if (played && isFree && IsInVain(*played)) played = robot.CardOf(card = ThrowsOut);
    bool isRefused = played && isFree && !robot.CanPay(*played);
    if (isRefused) return robot.Say("k_INGAME_NO_ENERGY");
    robot.Press(card);
}

void PanelGameSpecial::Update() {
    RingMatch* match = RingMatch::Current();
    eRingRole role = match ? match->Player().Role() : eRingRole::Away;
    bool isOn = role < eRingRole::Performing && role != eRingRole::Away && !match->IsDecided();
    isOn = isOn && !match->Exchange().Game();
    for (auto& card : specialObjects) card->Object().SetActive(isOn);
    for (auto& key : objKey) key->SetActive(isOn && !Input::HasTouch());
    if (!isOn) return objAnswer->SetActive(false);
    ControlsScript& robot = match->Player();
    for (std::size_t i = 0; i < specialObjects.size() && i < std::size(Cards); ++i) {
        if (robot_ != &robot) specialObjects[i]->InitSpecial(Cards[i], robot);
        specialObjects[i]->UpdateSpecial(robot);
    }
    robot_ = &robot;
    ShowWhoLies(robot.Role() == eRingRole::Down || robot.Other().Role() == eRingRole::Down);
    const bool wasShown = objAnswer->IsActive();
    if (!match->Exchange().IsOn()) ShowGoal(*match);
    else ShowAnswer(robot);
    if (objAnswer->IsActive()) PlaceAnswer(wasShown);
}

// The text usually stands below the clock. It moves aside if a robot comes there, and returns when the place is free.
void PanelGameSpecial::PlaceAnswer(bool wasShown) {
    constexpr float Below = 52, Speed = 1600, ReturnsAfter = 0.7f;  // units, units per second, seconds
    constexpr WordsOffBodies::Box Area{{0, 75}, {440, 275}};
    const bool hasRowBelow = objAsked->IsActive() || objPartner->IsActive() || labelNext->Object().IsActive();
    glm::vec2 half = labelAnswer->PrintedSize() / 2.0f;
    if (hasRowBelow) half = {std::max(half.x, 200.0f), half.y + Below / 2};
    engine::Transform& text = objAnswer->transform;
    const glm::vec2 usual =
        glm::vec2(objAnswer->Parent()->transform.Position()) - glm::vec2(0, hasRowBelow ? Below / 2 : 0);
    FightEye* eye = FightEye::Current();
    const WordsOffBodies room(Area, eye ? eye->RobotsInPicture() : nullptr);
    const glm::vec2 moved = wasShown ? glm::vec2(text.LocalPosition()) : glm::vec2(0);
    const glm::vec2 fromUsual = room.WayOut({usual, half});
    usualPlaceFree_ = fromUsual == glm::vec2(0) ? usualPlaceFree_ + Time::UnscaledDelta() : 0;
    const glm::vec2 wanted = !wasShown                        ? fromUsual
                             : usualPlaceFree_ > ReturnsAfter ? glm::vec2(0)
                                                              : moved + room.WayOut({usual + moved, half});
    const float far = glm::distance(moved, wanted), step = wasShown ? Speed * Time::UnscaledDelta() : far;
    text.SetLocalPosition({far > step ? moved + (wanted - moved) * (step / far) : wanted, 0});
}

void PanelGameSpecial::ShowGoal(const RingMatch& match) {
    Goal goal = GoalOf(match);
    // The text WeakOut asks for an attack. It doesn't appear right after a hit, because the next attack would meet a
    // guard.
    bool isRead = objAnswer->IsActive() && labelAnswer->Text() == ControlText(WeakOut);
    if (goal.text == WeakOut && match.Opponent().Role() == eRingRole::Reeling && !isRead) goal = {};
    if (match.Player().Role() == eRingRole::Gripping) goal = {};
    objAnswer->SetActive(goal.text && !match.Lesson().IsAsking());
    if (goal.text) labelAnswer->SetText(ControlText(goal.text));
    labelAnswer->SetColor(goal.isGood ? Calls : Warns);
    objAsked->SetActive(false), objPartner->SetActive(false), SetActive(labelNext, false);
    spriteTime->SetFill(0);
}

// Fades the cards while a robot lies on the floor, because it can lie behind them.
void PanelGameSpecial::ShowWhoLies(bool isAnyDown) {
    if (std::exchange(isAnyDown_, isAnyDown) == isAnyDown) return;
    for (auto& card : specialObjects)
        for (SceneObject* part : card->Object().Parent()->Children())
            TweenAlpha::Begin(part, 0.2f, isAnyDown ? 0.25f : 1);
}

void PanelGameSpecial::ShowAnswer(const ControlsScript& robot) {
    const RingExchange& exchange = RingMatch::Current()->Exchange();
    bool isHeld = exchange.Held() == &robot, isOver = exchange.IsTooEarly() || exchange.IsTooLate();
    objAnswer->SetActive(true);
    int needed = int(std::ceil(PriceOfAnswer(exchange)));
    labelAnswer->SetText(Localize(isHeld ? WordOfHeld(exchange) : WordOfHolder(exchange), needed));
    labelAnswer->SetColor(!isHeld ? Color::White : exchange.Window() > 0 ? Calls : Warns);
    bool mayAnswer = !isOver && HasAnswer(exchange);
    objAsked->SetActive(isHeld && mayAnswer);
    SetActive(labelNext, isHeld && !mayAnswer && !exchange.HeldWith().IsDecider());
    objPartner->SetActive(!isHeld && exchange.CanCallPartner());
    spriteTime->SetFill(exchange.Window());
}
