#pragma once
#include <glm/vec2.hpp>

namespace engine {
class SceneObject;
class UICollider;
}  // namespace engine

// Controls the menus by keys and gamepad. Return, Space or the gamepad's lower button press a screen's main button,
// which is golden. In a popup these keys go on, close it or say no. Before they pay a price, the frame shows it first.
// If the popup has `enterSaysYes`, they say yes at once. The arrow keys choose another button, and Tab the next one.
// The frame shows the chosen button until the player uses the mouse or touches the screen.
class MainButton {
public:
    static engine::UICollider* Find();  // the button that the keys press if none is chosen; null if there is none
    // On a screen with several golden buttons, the one within `thing` is the main button.
    static void Prefer(const engine::SceneObject& thing);
    // The button that an arrow key leads to: the nearest in that direction, where a distance to the side counts more.
    static engine::UICollider* Next(const engine::UICollider* from, glm::vec2 start, glm::vec2 way);
    // Whether the player could press `thing` now: it is visible, and nothing covers it.
    static bool IsReachable(engine::SceneObject& thing);
    // Whether Return, Space or the gamepad's lower button was pressed in this frame. False while these keys are
    // ignored, for example for a second after a fight, or longer while the player still taps.
    static bool GoOnPressed();
    // Ignores the same keys for some seconds, so that the player sees what has just appeared.
    static void Rest(double seconds);
    static void RestUntilCalm();  // ignores the same keys until the player has stopped pressing them for a moment
    // For a main button that costs something: the next key press only puts the frame around it.
    static void ShowFirst(engine::SceneObject& costs);
    // Whether the player wants to go back: by the back key, the gamepad's right button or, in a fight, its Start
    // button. In a text field that isn't empty, the first press only ends typing.
    static bool BackPressed();
    static bool Skip();      // skips an animation or a text, if that is possible now
    static void Continue();  // goes on, on a screen where this is the only way; the back key does the same there
    static void ReadKeys();  // called once a frame

private:
    static void RestAfterFight();
    static void RestAfterPopup();
    static void RestWhileHammered();
};
