/*
 * Works out which depth a panel has, from itself or the panels around it, and which rectangle
 * stays visible when the clip offset moves.
 */
#include "engine/widgets/UIPanel.h"

#include "engine/widgets/WidgetTable.h"

namespace engine {

int UIPanel::FinalDepth() const {
    for (const SceneObject* at = &Object(); at; at = at->Parent())
        if (auto* panel = dynamic_cast<UIPanel*>(WidgetOn(*at)); panel && panel->depth_) return *panel->depth_;
    return 0;
}

UIRect UIPanel::ClipRect() const {
    UIRect rect = LocalRect();
    return {rect.left + clipOffset_.x, rect.bottom + clipOffset_.y, rect.right + clipOffset_.x,
            rect.top + clipOffset_.y};
}

void UIPanel::SetClipOffset(glm::vec2 offset) {
    if (offset == clipOffset_) return;
    // Stored before the event, so handlers already see the new offset.
    clipOffset_ = offset;
    OnClipMove(this);
}

}  // namespace engine
