#pragma once
#include <optional>
#include <string>

#include "engine/widgets/UIView.h"

namespace engine {

// After a row of a list has moved by itself, its buttons ignore presses for a moment, because such a press may be meant
// for another row.
class UISteady : public UIView {
public:
    // Tells what the row shows. If this changes, the row ignores presses for a moment.
    static void Shows(SceneObject& object, const std::string& what);
    // Call this when an object appears where the player may be about to press something else. For a moment, presses on
    // the object are then ignored.
    static void Comes(SceneObject& object);

    bool HearsPresses() const override;
    void LateUpdate() override;
    void Disabled() override;

private:
    void Slid();
    void Rest(double seconds);
    std::string shown_;
    std::optional<glm::vec2> place_;  // position in the list's window, without the player's own scrolling
    double hearsFrom_ = -1;
};

}  // namespace engine

using engine::UISteady;
