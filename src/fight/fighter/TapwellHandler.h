#pragma once
#include <glm/vec2.hpp>

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "fight/fighter/InputBuffer.h"

namespace engine {
struct Finger;
}

// Fingers on the open screen: taps and swipes for the mini-game of a special move, and otherwise the left half for the
// joystick.
class TapwellHandler : public Component {
public:
    // Where the finger is, in units of the screen.
    static Event<glm::vec2> onValidTouchStart, onValidTouchPress, onValidTouchEnd;

    void On_SwipeStart(int finger);
    void On_Swipe(int finger, glm::vec2 movement);  // since the last frame, y up
    void On_SwipeEnd();
    void On_Tap();
    void On_TouchStart(glm::vec2 position);
    void On_TouchUp(glm::vec2 position);
    void On_TouchDown(glm::vec2 position);  // each frame

    void Enabled() override;
    void Disabled() override;
    void Update() override;

private:
    void OnFinger(const engine::Finger& finger);
    void AnalyseDrag(float dx, float dy);
    static bool IsLeftHalf(glm::vec2 position);

    InputBuffer inputBuffer;
    eGestureEventTypes m_localDrag = eGestureEventTypes::none;
    eGestureEventTypes m_local = eGestureEventTypes::none;  // sent last
    int dragFingerIndex = -1;
};
