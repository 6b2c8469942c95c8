#pragma once
#include <string>

namespace engine {
class SceneObject;
}

// The tooltip. There is only one.
struct PanelTooltipEvents {
    // `follow`: 0 stays where it opened, 1 hides when the target moves, 2 moves with the target. `hue`: colour of the
    // tooltip's border, 0 to 1.
    static void AttemptShowTooltip(engine::SceneObject* target, int follow, const std::string& text, float offset,
                                   float width, float hue, float time);
    // Shows a tooltip next to the target for a while, unless a popup covers the target.
    static void ShowHint(engine::SceneObject& target, const std::string& text);
    // Hides this target's tooltip, because the target shows something else now.
    static void Forget(const engine::SceneObject& target);
    static bool IsActive();
    static bool Leave(bool isAtOnce = false);
};
