#include "engine/input/Feedback.h"

namespace engine {

// Initialised at compile time, because the window subscribes before main begins.
constinit Event<float, float> Feedback::OnPulse;

static bool isOn = true;

bool Feedback::IsOn() { return isOn; }
void Feedback::SetOn(bool on) { isOn = on; }

void Feedback::Trigger(Type type) {
    static constexpr struct {
        float strength, seconds;
    } pulses[] = {{0.15f, 0.03f}, {0.3f, 0.06f}, {0.55f, 0.1f}, {1, 0.16f}, {0.5f, 0.2f}, {0.7f, 0.25f}, {0.9f, 0.3f}};
    if (isOn && type >= Type::SelectionChange && type < Type::None)
        OnPulse(pulses[Number(type)].strength, pulses[Number(type)].seconds);
}

}  // namespace engine
