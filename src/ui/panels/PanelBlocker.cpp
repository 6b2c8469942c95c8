#include "ui/panels/PanelBlocker.h"

#include "engine/widgets/UIRoot.h"

LAYOUT_CLASS(PanelBlocker);

void PanelBlocker::InitializePanel() {
    Cover();
    widgetBlock->Object().GetOrAdd<UICollider>()->FollowWidget();
    engine::UIRoot::OnResize.Add(this, &PanelBlocker::Cover);
}

void PanelBlocker::Cover() { widgetBlock->SetSize(glm::ceil(engine::UIRoot::Screen()) + glm::vec2(200)); }
