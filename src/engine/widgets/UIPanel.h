#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// A group of widgets that is drawn and touched at a depth of its own, and may cut off what lies outside its rectangle.
// The higher one lies in front; a program gives its depths names, for layouts to use.
class UIPanel : public UIWidget {
public:
    std::optional<int> Depth() const { return depth_; }  // none: drawn in its place among its neighbours
    void SetDepth(std::optional<int> depth) { depth_ = depth; }
    int FinalDepth() const;  // that of the nearest panel above which has one, else 0

    bool IsClipping() const { return clipping_; }
    void SetClipping(bool clipping) { clipping_ = clipping; }
    // The visible part, in the panel's space: a scroll view moves the panel one way and this offset the other way.
    UIRect ClipRect() const;
    glm::vec2 ClipOffset() const { return clipOffset_; }
    void SetClipOffset(glm::vec2 offset);
    Event<UIPanel*> OnClipMove;

    bool IsPanel() const override { return true; }
    static UIPanel* Above(const SceneObject& object);  // the nearest panel at or above it

private:
    std::optional<int> depth_;
    glm::vec2 clipOffset_{0, 0};
    bool clipping_ = false;
};

}  // namespace engine

using engine::UIPanel;
