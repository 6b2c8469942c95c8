#pragma once
#include <optional>
#include <string>

#include "engine/widgets/UIView.h"

namespace engine {

// On rows and buttons that do what can't be taken back. Lists change by themselves: a row goes, and the next one slides
// to its place, under a finger that comes for the other. So nothing here can be pressed before it has stood still for a
// moment. What the player himself has moved, chosen or opened needs none.
class UISteady : public UIView {
public:
    static void Shows(SceneObject& object, const std::string& what);
    static void Comes(SceneObject& object);  // over something that he may be about to press

    bool HearsPresses() const override;
    void LateUpdate() override;
    void Disabled() override;

private:
    void Slid();
    void Rest(double seconds);
    std::string shown_;
    std::optional<glm::vec2> place_;  // in the list's window, as if the player had not moved the list
    double hearsFrom_ = -1;
};

}  // namespace engine

using engine::UISteady;
