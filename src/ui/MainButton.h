#pragma once

namespace engine {
class UIButton;
}

// What a screen is there for stands on a golden button, one at a time: Return, and the pad's lower button, press it.
class MainButton {
public:
    static engine::UIButton* Find();  // null when none can be pressed
    static void ReadKeys();           // once a frame
};
