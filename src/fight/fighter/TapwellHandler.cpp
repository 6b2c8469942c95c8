#include "fight/fighter/TapwellHandler.h"

#include <glm/geometric.hpp>

#include "engine/input/Input.h"
#include "engine/scene/Time.h"

Event<glm::vec2> TapwellHandler::onValidTouchStart, TapwellHandler::onValidTouchPress, TapwellHandler::onValidTouchEnd;

namespace {
constexpr float SwipeThreshold = 10;  // in one frame
constexpr double TapSeconds = 0.3;
constexpr float TapReach = 30;
}  // namespace

void TapwellHandler::Enabled() { Input::OnFinger.Add(this, &TapwellHandler::OnFinger); }
void TapwellHandler::Disabled() { Input::OnFinger.Remove(this, &TapwellHandler::OnFinger); }

void TapwellHandler::OnFinger(const Finger& finger) {
    if (finger.phase == FingerPhase::Began) {
        if (dragFingerIndex == -1) On_SwipeStart(finger.id);
        On_TouchStart(finger.position);
    } else if (finger.phase == FingerPhase::Ended) {
        bool isTap =
            Time::Unscaled() - finger.startTime < TapSeconds && glm::distance(finger.start, finger.position) < TapReach;
        if (isTap) On_Tap();
        if (finger.id == dragFingerIndex) On_SwipeEnd();
        On_TouchUp(finger.position);
    }
}
void TapwellHandler::Update() {
    for (const Finger& finger : Input::Fingers())
        if (finger.phase != FingerPhase::Ended) {
            On_Swipe(finger.id, finger.delta);
            On_TouchDown(finger.position);
        }
}

// --- Swipes keep to the axis on which they began; turning back on it is another one.

void TapwellHandler::On_SwipeStart(int finger) {
    dragFingerIndex = finger;
    m_localDrag = m_local = eGestureEventTypes::none;
}
void TapwellHandler::On_SwipeEnd() { On_SwipeStart(-1); }
void TapwellHandler::On_Swipe(int finger, glm::vec2 movement) {
    if (finger == dragFingerIndex) AnalyseDrag(movement.x, movement.y);
}

void TapwellHandler::AnalyseDrag(float dx, float dy) {
    if (!InputBuffer::bIsSwipeEnable) return;
    using enum eGestureEventTypes;
    bool isSideways = m_localDrag == Right || m_localDrag == Left, isNew = m_localDrag == none;
    eGestureEventTypes seen = none;
    if (isNew || isSideways) seen = dx > SwipeThreshold ? Right : dx < -SwipeThreshold ? Left : none;
    if (seen == none && !isSideways) seen = dy > SwipeThreshold ? Up : dy < -SwipeThreshold ? Down : none;
    if (seen == none || seen == m_local) return;
    m_localDrag = m_local = seen;
    inputBuffer.AddInputToBuffer(seen);
}

void TapwellHandler::On_Tap() {
    if (InputBuffer::bIsSwipeEnable) inputBuffer.AddInputToBuffer(eGestureEventTypes::Tap);
}

// --- The joystick's half of the screen

bool TapwellHandler::IsLeftHalf(glm::vec2 position) { return position.x <= 0; }

void TapwellHandler::On_TouchStart(glm::vec2 position) {
    if (!InputBuffer::bIsSwipeEnable && IsLeftHalf(position)) onValidTouchStart(position);
}
void TapwellHandler::On_TouchUp(glm::vec2 position) {
    if (!InputBuffer::bIsSwipeEnable && IsLeftHalf(position)) onValidTouchEnd(position);
}
// A finger that has left the joystick's half has let it go.
void TapwellHandler::On_TouchDown(glm::vec2 position) {
    if (InputBuffer::bIsSwipeEnable || !onValidTouchEnd.HasHandlers()) return;
    (IsLeftHalf(position) ? onValidTouchPress : onValidTouchEnd)(position);
}
