#pragma once
#include <glm/vec2.hpp>

namespace engine {
class SceneObject;
class UICollider;
}  // namespace engine

// Controls the menus by keys and gamepad. Return, Space or the gamepad's lower button press a screen's main button,
// which is golden. The arrow keys choose another button, and Tab the next one. Page Up, Page Down and the
// gamepad's shoulders turn to the tabs beside the current one.
class MainButton {
public:
    static engine::UICollider* Find();  // the button that Return presses if none is chosen, or null
    // On a screen with several golden buttons, the one within `thing` is the main button.
    static void Prefer(const engine::SceneObject& thing);
    // The button that an arrow key leads to, or null.
    static engine::UICollider* Next(const engine::UICollider* from, glm::vec2 start, glm::vec2 way);
    // Whether the player could press `thing`, or something in it, now: it is visible, and nothing covers it.
    static bool IsReachable(engine::SceneObject& thing);
    // Whether Return, Space or the gamepad's lower button was pressed in this frame, and isn't being ignored.
    static bool GoOnPressed();
    // Ignores Return, Space and the gamepad's lower button for so many seconds. In a fight they still count.
    static void Rest(double seconds);
    static void RestUntilCalm();  // ignores Return and Space until the player has stopped pressing them for a moment
    // For a main button that costs something: the next press of Return only puts a frame around it.
    static void ShowFirst(engine::SceneObject& costs);
    // Whether the player wants to go back, by the back key or the gamepad.
    static bool BackPressed();
    static bool Skip();  // presses the visible "skip" button; false if there is none
    static void Continue();
    static void ReadKeys();

private:
    static void RestAfterFight();
    static void RestAfterPopup();
    static void RestWhileHammered();
};
