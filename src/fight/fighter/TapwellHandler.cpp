#include "fight/fighter/TapwellHandler.h"

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/input/Input.h"
#include "engine/scene/Time.h"
#include "fight/fighter/QTEventManager.h"

namespace {
constexpr float SwipeThreshold = 10;  // pixels in one frame
constexpr double TapSeconds = 0.3;
constexpr float TapReach = 30;
}  // namespace

void TapwellHandler::Enabled() { Input::OnFinger.Add(this, &TapwellHandler::OnFinger); }
void TapwellHandler::Disabled() { Input::OnFinger.Remove(this, &TapwellHandler::OnFinger); }

void TapwellHandler::OnFinger(const Finger& finger) {
    if (finger.phase != FingerPhase::Ended) return;
    bool isTap =
        Time::Unscaled() - finger.startTime < TapSeconds && glm::distance(finger.start, finger.position) < TapReach;
    if (isTap) On_Tap();
    if (finger.id == dragFingerIndex) On_SwipeEnd();
}

// Follows the finger that swipes, because another one may rest on the stick.
void TapwellHandler::Update() {
    auto isSwiping = [](const Finger& finger) {
        return finger.phase != FingerPhase::Ended && glm::length(finger.delta) > SwipeThreshold;
    };
    const Finger* swiping = Input::FindFinger(dragFingerIndex);
    if (!swiping || !isSwiping(*swiping)) {
        auto other = std::ranges::find_if(Input::Fingers(), isSwiping);
        if (other == Input::Fingers().end()) return;
        swiping = &*other;
        On_SwipeStart(swiping->id);
    }
    On_Swipe(swiping->id, swiping->delta);
}

void TapwellHandler::On_SwipeStart(int finger) {
    dragFingerIndex = finger;
    m_localDrag = m_local = eGestureEventTypes::none;
}
void TapwellHandler::On_SwipeEnd() { On_SwipeStart(-1); }
void TapwellHandler::On_Swipe(int finger, glm::vec2 movement) {
    if (finger == dragFingerIndex) AnalyseDrag(movement.x, movement.y);
}

// A swipe stays on the axis on which it began. Turning back on this axis begins another swipe.
void TapwellHandler::AnalyseDrag(float dx, float dy) {
    if (!InputBuffer::bIsSwipeEnable) return;
    using enum eGestureEventTypes;
    bool isSideways = m_localDrag == Right || m_localDrag == Left, isNew = m_localDrag == none;
    eGestureEventTypes seen = none;
    if (isNew || isSideways) seen = dx > SwipeThreshold ? Right : dx < -SwipeThreshold ? Left : none;
    if (seen == none && !isSideways) seen = dy > SwipeThreshold ? Up : dy < -SwipeThreshold ? Down : none;
    if (seen == none || seen == m_local) return;
    m_localDrag = m_local = seen;
    ReportGesture(seen);
}

void TapwellHandler::ReportGesture(eGestureEventTypes gesture) {
    inputBuffer.AddInputToBuffer(gesture);
    QTEventManager::Instance().ReceiveInputs(gesture);
}

void TapwellHandler::On_Tap() {
    if (InputBuffer::bIsSwipeEnable) ReportGesture(eGestureEventTypes::Tap);
}
