#pragma once
#include <string>

namespace engine {
class SceneObject;
}

// The one tooltip, without its widgets. It goes by itself, when its target moves away, and when screens or popups
// change.
struct PanelTooltipEvents {
    // follow: 0 stays where it opened, 1 hides when the target moves, 2 moves with it. hue: 0 to 1, of its border.
    static void AttemptShowTooltip(engine::SceneObject* target, int follow, const std::string& text, float offset,
                                   float width, float hue, float time);
    // For a while, and beside its target where it would hide something above it.
    static void ShowHint(engine::SceneObject& target, const std::string& text);
    static void Forget(const engine::SceneObject& target);  // something else stands there now
    static bool IsActive();
    static bool Leave(bool isAtOnce = false);  // now, if there is one: something else speaks, or the player has read it
};
