#pragma once
#include "engine/widgets/Widgets.h"

// The key that stands beside something on the screen. Who plays with a game pad reads its button instead; of the keys
// for the directions nothing is left then, for the stick shows them itself.
class KeyCap : public engine::UIView {
public:
    void Update() override;
    void Show(const std::string& key);

protected:
    WIDGET(UILabel, labelKey);

private:
    std::string key_;  // as the layout has it
    bool showsPad_ = false;
};
