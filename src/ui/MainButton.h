#pragma once

namespace engine {
class UIButton;
}

// The menus by keys. What a screen is there for stands on a golden button, one at a time: Return, and the pad's lower
// button, press it. The arrow keys choose another one, which a frame shows, until a finger or the mouse is used.
class MainButton {
public:
    static engine::UIButton* Find();  // the golden one; null when none can be pressed
    static void ReadKeys();           // once a frame
};
