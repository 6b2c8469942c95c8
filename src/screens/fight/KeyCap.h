#pragma once
#include "engine/input/Input.h"
#include "engine/widgets/Widgets.h"

// The key that stands beside something on the screen, as the player has chosen it. Who plays with a game pad reads its
// button instead; in a fight the keys for the directions go then, for the stick shows them itself. Whoever plays with a
// finger sees no keys. Where a cap can be pressed, the next key takes its place.
class KeyCap : public engine::UIView {
public:
    void Bound() override;
    void Update() override;
    void Disabled() override;
    void Show(const std::string& key);  // the usual one, as it is written on its cap

private:
    WIDGET(UILabel, labelKey);

    void Change();
    void Refresh();
    Key Shown() const;  // the usual key, or the button for it
    Key usual_ = Key::None;
    bool showsPad_ = false, isTouched_ = false, waits_ = false;
};
