#pragma once
#include <optional>

#include "engine/base/Event.h"
#include "engine/widgets/UIWidget.h"

namespace engine {

// A group of widgets. Panels with a higher depth are drawn and touched in front of others.
class UIPanel : public UIWidget {
public:
    std::optional<int> Depth() const { return depth_; }  // without one, the panel is drawn in order with its neighbours
    void SetDepth(std::optional<int> depth) { depth_ = depth; }
    int FinalDepth() const;  // this panel's depth, or that of the nearest one around it that has one, or 0

    bool IsClipping() const { return clipping_; }
    void SetClipping(bool clipping) { clipping_ = clipping; }
    // The visible part, relative to the panel.
    UIRect ClipRect() const;
    glm::vec2 ClipOffset() const { return clipOffset_; }
    void SetClipOffset(glm::vec2 offset);
    Event<UIPanel*> OnClipMove;

    bool IsPanel() const override { return true; }

private:
    std::optional<int> depth_;
    glm::vec2 clipOffset_{0, 0};
    bool clipping_ = false;
};

}  // namespace engine

using engine::UIPanel;
