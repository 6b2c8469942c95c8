#include "screens/fight/ring/PanelGameInput.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "engine/widgets/UITouch.h"
#include "fight/FightTypes.h"
#include "fight/fighter/QTEventManager.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingExchange.h"
#include "fight/ring/RingMatch.h"
#include "fight/ring/games/QTEMeter.h"
#include "fight/ring/games/QTETap.h"
#include "screens/fight/ring/PanelGameSpecial.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(PanelGameInput);

namespace {

constexpr float SwipeLength = 60;  // length from which a movement counts as a swipe, in units of the screen

struct Way {
    Key key, pad;
    eButton button;
};
constexpr Way Ways[] = {{Key::J, Key::PadWest, eButton::TAP},           {Key::L, Key::PadShoulderRight, eButton::BLOCK},
                        {Key::U, Key::PadTriggerLeft, eButton::MOVE_3}, {Key::I, Key::PadTriggerRight, eButton::MOVE_2},
                        {Key::O, Key::PadEast, eButton::MOVE_1},        {Key::Tab, Key::PadShoulderLeft, eButton::TAG}};

struct Direction {
    Key key, arrow, pad;
    ANALOG_STATE way;
    eButton button;
};
constexpr Direction Directions[] = {{Key::A, Key::Left, Key::PadLeft, ANALOG_STATE::LEFT, eButton::DASH_BACK},
                                    {Key::D, Key::Right, Key::PadRight, ANALOG_STATE::RIGHT, eButton::DASH_FORWARD_FAR},
                                    {Key::W, Key::Up, Key::PadUp, ANALOG_STATE::UP, eButton::TAUNT},
                                    {Key::S, Key::Down, Key::PadDown, ANALOG_STATE::DOWN, eButton::TAUNT}};
const Direction* DirectionOf(int key) {
    auto found = std::ranges::find_if(Directions, [=](const Direction& one) {
        return Key(key) == one.key || Key(key) == one.arrow || Key(key) == one.pad;
    });
    return found == std::end(Directions) ? nullptr : found;
}

// The player's robot, or null while it can't be controlled.
ControlsScript* Robot() {
    RingMatch* match = RingMatch::Current();
    return match && !match->IsDecided() && Time::Scale() > 0 ? &match->Player() : nullptr;
}

// The most expensive card that the player can pay for. If the robot is being held, the cheapest card that answers the
// hold.
eButton BestCard(const ControlsScript& robot) {
    const RingExchange& exchange = RingMatch::Current()->Exchange();
    eButton best = eButton::MOVE_3;
    for (eButton button : {eButton::MOVE_3, eButton::MOVE_2, eButton::MOVE_1}) {
        const Card* card = robot.CardOf(button);
        if (!card) continue;
        if (robot.Role() == eRingRole::Held && exchange.CanAnswer(robot, *card)) return button;
        if (robot.CanPay(*card)) best = button;
    }
    return best;
}

// The direction of a swipe. In a mini-game, a swipe that lies between two directions counts as none.
ANALOG_STATE WayOf(glm::vec2 swipe, bool isInGame) {
    float angle = glm::degrees(std::atan2(swipe.y, swipe.x)), up = std::abs(angle);
    if (up < (isInGame ? 46 : 65)) return ANALOG_STATE::RIGHT;
    if (up > (isInGame ? 134.9f : 125)) return ANALOG_STATE::LEFT;
    if (up < 65 || up > 125) return ANALOG_STATE::NULL_;
    return angle > 0 ? ANALOG_STATE::UP : ANALOG_STATE::DOWN;
}
bool IsInGame() { return RingMatch::Current() && RingMatch::Current()->Exchange().Game(); }

eButton ButtonOf(ANALOG_STATE way) {
    for (const Direction& one : Directions)
        if (one.way == way) return one.button;
    return eButton::MAX;
}
eButton ButtonOf(Key key) {
    for (const Way& way : Ways)
        if (key == way.key || key == way.pad) return way.button;
    return eButton::MAX;
}

void LowerGuard() {
    if (RingMatch* match = RingMatch::Current()) match->Player().Release(eButton::BLOCK);
}

bool IsReading() { return RingMatch::Current()->Lesson().IsReading(); }

}  // namespace

void PanelGameInput::InitializePanel() {
    UITouch::SetMultiple(true);
    Input::OnKey.Add(this, [this](Key key, bool down) { OnKey(int(PlayerControls::Meant(key)), down); });
    auto* touch = colliderInput->Object().GetOrAdd<UICollider>();
    touch->OnPress.Add(this, &PanelGameInput::OnTouch);
    touch->OnDrag.Add(this, &PanelGameInput::OnSwipe);
}
void PanelGameInput::DestroyPanel() { UITouch::SetMultiple(false); }

void PanelGameInput::Update() {
    OnStick();
    ControlsScript* robot = Robot();
    if (robot && RingMatch::Current()->Exchange().GameAs<QTETap>() && steadyTaps_.Due() != Key::None)
        RingMatch::Current()->Exchange().Tap();
    const bool guards = PlayerControls::IsHeld(Key::L) || PlayerControls::IsHeld(Key::PadShoulderRight);
    // Raises the guard also if the key was pressed before the bell or during a pause.
    if (robot && guards) robot->Guard(false);
    bool isBoxing = robot && robot->Role() < eRingRole::Away;
    const bool isTaught = isBoxing && RingMatch::Current()->Lesson().IsOn();
    for (auto& keys : objKeys) keys->SetActive(isBoxing && !isTaught && !Input::HasTouch());
    constexpr float Dim = 0.45f;
    bool isHelpless =
        isBoxing && (robot->LooksOpen() || robot->Role() == eRingRole::Reeling || robot->Role() == eRingRole::Down);
    if (isBoxing) spriteLeap->SetAlpha(isHelpless || robot->IsOnArenaEdge() ? Dim : 1);
    if (isBoxing) spriteGuard->SetAlpha(isHelpless ? Dim : 1);
    if (isBoxing) widgetBlows->SetAlpha(isHelpless && !robot->IsFree() ? Dim : 1);
    if (robot && (robot->Role() == eRingRole::Held || robot->IsWindingUp())) heldSince_ = -1;
    bool isHeld = heldSince_ >= 0, wasHeld = std::exchange(wasHeld_, isHeld);
    // While the player holds a press that may become a charge, the robot draws its arm back. At other times its arm is
    // left alone, because an automatic player (`RingHands`) may draw it back, too.
    if (isBoxing && (isHeld || wasHeld)) robot->DrawBack(isHeld);
    if (isBoxing && robot->IsFree() && IsHeld()) robot->Press(eButton::CHARGE);
}

bool PanelGameInput::HoldsAnything() {
    auto isHeld = [](auto... keys) { return (PlayerControls::IsHeld(keys) || ...); };
    return !Input::Fingers().empty() || isHeld(Key::K, Key::PadNorth, Key::Space, Key::PadSouth) ||
           std::ranges::any_of(Ways, [&](const Way& way) { return isHeld(way.key, way.pad); }) ||
           std::ranges::any_of(Directions, [&](const Direction& way) { return isHeld(way.key, way.arrow, way.pad); });
}

void PanelGameInput::OnKey(int key, bool down) {
    eButton button = ButtonOf(Key(key));
    if (!down && button == eButton::BLOCK) return LowerGuard();
    ControlsScript* robot = Robot();
    if (!robot) heldSince_ = -1;
    if (!robot || (IsReading() && button != eButton::BLOCK)) return;
    // A guard key that is pressed in a mini-game still guards after it, if the player goes on holding the key.
    bool isPlaying = RingMatch::Current()->Exchange().Game() || QTEventManager::IsActive();
    if (button == eButton::BLOCK && isPlaying) return robot->Guard(false);
    bool isBest = (Key(key) == Key::Space || Key(key) == Key::PadSouth) && down;
    bool isInScene = RingMatch::Current()->Exchange().Game() || robot->Role() >= eRingRole::Performing;
    bool isForScene = isBest && taps_.Takes(isInScene);
    bool isLeftOver = isBest && hammered_.Takes(QTEventManager::IsActive());
    if (isLeftOver && RingMatch::Current()->Exchange().GameAs<QTEMeter>()) return;
    if (PlaysGame(key, down) || isForScene) return;
    if (isBest) button = BestCard(*robot);
    if (Key(key) == Key::K || Key(key) == Key::PadNorth) return PressHeavy(down);
    if (IsCard(button) && down) return PanelGameSpecialObject::Press(*robot, button);
    if (button != eButton::MAX && down) {
        heldSince_ = -1;
        return robot->Press(button);
    }
    if (const Direction* one = DirectionOf(key)) return Steer(one->way, down);
}

void PanelGameInput::PressHeavy(bool down) {
    eButton meant = IsHeld() ? eButton::CHARGE : eButton::RIGHT_SWIPE;
    if (down && Robot()->Role() == eRingRole::Held) return Robot()->Press(meant);
    if (down) heldSince_ = Time::Unscaled();
    else if (std::exchange(heldSince_, -1) >= 0) Robot()->Press(meant);
}
bool PanelGameInput::IsHeld() const {
    return heldSince_ >= 0 && Time::Unscaled() - heldSince_ >= double(ControlsScript::UntilCharge);
}

// Uses the key for a mini-game or quick-time event, if one is running. Returns true if the key must have no other
// effect.
bool PanelGameInput::PlaysGame(int key, bool down) {
    RingExchange& exchange = RingMatch::Current()->Exchange();
    if (!exchange.Game()) {
        if (QTEventManager::IsActive() && DirectionOf(key)) arrows_.Takes(true);
        return QTEventManager::IsActive();
    }
    if (!down) return false;
    if (const Direction* one = DirectionOf(key)) return Steer(one->way, true), true;
    // Only these keys count as a tap. An attack key may still be meant for an attack, and pressed too late for it.
    if (Key(key) == Key::Space || Key(key) == Key::PadSouth)
        exchange.Tap(), steadyTaps_.Begin(PlayerControls::Chosen(Key(key)));
    return true;
}

void PanelGameInput::Steer(ANALOG_STATE direction, bool down) {
    ControlsScript* robot = Robot();
    if (!robot || !down) return;
    RingExchange& exchange = RingMatch::Current()->Exchange();
    bool isForGame = arrows_.Takes(exchange.Game() != nullptr);
    if (exchange.Game()) exchange.Swipe(direction);
    else if (eButton button = ButtonOf(direction); button != eButton::MAX && !isForGame) robot->Press(button);
}

void PanelGameInput::OnStick() {
    glm::vec2 tilt = Input::Stick(0);
    ANALOG_STATE now = glm::length(tilt) > 0.6f ? WayOf(tilt, IsInGame()) : ANALOG_STATE::NULL_;
    if (now != std::exchange(stick_, now) && now != ANALOG_STATE::NULL_) Steer(now, true);
}

// Outside of mini-games, a touch in the left third of the screen raises the guard.
void PanelGameInput::OnTouch(bool down) {
    const int finger = UITouch::Current().id;
    if (!down && finger == guards_) {
        guards_ = None;
        return LowerGuard();
    }
    ControlsScript* robot = Robot();
    if (!robot || IsReading()) heldSince_ = -1;
    if (!robot || IsReading()) return;
    RingExchange& exchange = RingMatch::Current()->Exchange();
    if (down) {
        swiped_ = {0, 0}, hasSwiped_ = false;
        if (exchange.Game())
            hasSwiped_ = exchange.Game()->type != QTEGame::EventType::SUBMISSION &&
                         exchange.Game()->type != QTEGame::EventType::LADDER_DEFENSE;
        if (hasSwiped_) return exchange.Tap();
        if (!exchange.Game() && UITouch::Current().position.x < -colliderInput->Size().x / 6) {
            guards_ = finger;
            robot->Press(eButton::BLOCK);
        } else if (!exchange.Game() && !QTEventManager::IsActive()) heldSince_ = Time::Unscaled();
        return;
    }
    eButton meant = IsHeld() ? eButton::CHARGE : eButton::TAP;
    if (std::exchange(heldSince_, -1) >= 0) robot->Press(meant);
}

void PanelGameInput::OnSwipe(glm::vec2 way) {
    if (UITouch::Current().id == guards_) return;
    swiped_ += way;
    if (hasSwiped_ || glm::length(swiped_) < SwipeLength) return;
    heldSince_ = -1;
    ANALOG_STATE direction = WayOf(swiped_, IsInGame());
    if (direction == ANALOG_STATE::NULL_) return;
    hasSwiped_ = true;
    Steer(direction, true);
}
