#pragma once
#include <glm/vec2.hpp>

namespace engine {
class SceneObject;
class UICollider;
}  // namespace engine

// The menus by keys. What a screen is there for stands on a golden button, one at a time: Return, Space, and the pad's
// lower button press it. In a popup they decide nothing: they go on, close it, or say no. They pay only for what he has
// just chosen there, and a frame shows it first. The arrow keys choose something else, also a price, and Tab the next
// one. A frame shows what would be pressed from the first key on, until a finger or the mouse is used.
class MainButton {
public:
    static engine::UICollider* Find();  // what the keys press where nothing is chosen; null when there is none
    static void Prefer(const engine::SceneObject& thing);  // the one in it, where a screen has several
    // Where an arrow leads from there: the nearest one in that direction; what lies aside counts as farther off.
    static engine::UICollider* Next(const engine::UICollider* from, glm::vec2 start, glm::vec2 way);
    static bool IsReachable(engine::SceneObject& thing);  // by a finger: it is shown, and nothing lies over it
    // In this frame, one of the three keys. Not in the first second after a fight, nor while its taps go on.
    static bool GoOnPressed();
    static void Rest(double seconds);  // what has just come is seen before a key that went on answers it
    static void RestUntilCalm();       // likewise, and whoever hammers a key is heard once he has paused
    static void ShowFirst(engine::SceneObject& costs);  // this main button: the next key only shows that it is meant
    static bool BackPressed();  // the pad's right button too, unless it steers a robot; first it ends what is typed
    static bool Skip();         // what only tells of something, when it can be skipped now
    static void Continue();     // where a page has one way on, the back key takes it, too; it rests like the others
    static void ReadKeys();     // once a frame

private:
    static void RestAfterFight();
    static void RestAfterPopup();
    static void RestWhileHammered();
};
