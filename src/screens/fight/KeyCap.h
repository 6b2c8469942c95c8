#pragma once
#include "engine/input/Input.h"
#include "engine/widgets/Widgets.h"

// Shows the key for an action, as the player has set it. With a gamepad it shows the gamepad's button instead, and with
// a touch screen nothing. During a fight the gamepad hides the caps for directions, because its stick needs none. Where
// a cap can be pressed, the next key that is pressed replaces the old one.
class KeyCap : public engine::UIView {
public:
    void Bound() override;
    void Update() override;
    void Disabled() override;
    void Show(const std::string& key);  // `key` is the name of the standard key

private:
    WIDGET(UILabel, labelKey);

    void Change();
    void Refresh();
    Key Shown() const;  // the standard key, or the gamepad's button for it
    Key usual_ = Key::None;
    bool showsPad_ = false, isTouched_ = false, waits_ = false;
};
