#pragma once
#include "engine/input/Input.h"
#include "engine/widgets/Widgets.h"

// Shows the key for an action, as the player has set it, or the gamepad's button. If this cap is a button, the player
// can press it, and then the new key for the action.
class KeyCap : public engine::UIView {
public:
    void Bound() override;
    void Update() override;
    void Disabled() override;
    void Show(const std::string& key);  // `key` is the name of the standard key

private:
    WIDGET(UILabel, labelKey);
    // Whether the cap also shows a direction of the gamepad's stick.
    VALUE(bool, showsStick, false);

    void Change();
    void Refresh();
    Key Shown() const;  // the standard key, or the gamepad's button for it
    Key usual_ = Key::None;
    bool showsPad_ = false, isTouched_ = false, waits_ = false;
};
