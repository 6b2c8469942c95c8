#pragma once

namespace engine {
class UICollider;
}

// The menus by keys. What a screen is there for stands on a golden button, one at a time: Return, Space, and the pad's
// lower button press it. In a popup they never pay or decide anything: they go on, close it, or say no. The arrow keys
// choose something else. A frame shows what would be pressed from the first key on, until a finger or the mouse is
// used.
class MainButton {
public:
    static engine::UICollider* Find();  // what the keys press where nothing is chosen; null when there is none
    static bool GoOnPressed();          // in this frame, one of the three keys
    static void ReadKeys();             // once a frame
};
