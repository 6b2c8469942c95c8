#pragma once
#include <glm/vec2.hpp>

#include "engine/scene/Component.h"
#include "fight/fighter/InputBuffer.h"

namespace engine {
struct Finger;
}

// Taps and swipes for the quick-time event of a special move.
class TapwellHandler : public Component {
public:
    void On_SwipeStart(int finger);
    void On_Swipe(int finger, glm::vec2 movement);  // `movement`: since the last frame, y is up
    void On_SwipeEnd();
    void On_Tap();

    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void OnFinger(const engine::Finger& finger);
    void AnalyseDrag(float dx, float dy);
    void ReportGesture(eGestureEventTypes gesture);

    InputBuffer inputBuffer;
    eGestureEventTypes m_localDrag = eGestureEventTypes::none;
    eGestureEventTypes m_local = eGestureEventTypes::none;
    int dragFingerIndex = -1;
};
