#include "ui/animators/LerpPanel.h"

#include <glm/geometric.hpp>

#include "engine/scene/Time.h"
#include "engine/widgets/UIScrollView.h"

LerpPanel* LerpPanel::current = nullptr;

LerpPanel* LerpPanel::Begin(SceneObject* go, glm::vec3 pos, float strength) {
    auto* panel = go->GetOrAdd<LerpPanel>();
    glm::vec3 way = pos - go->transform.LocalPosition();
    float length = glm::length(way);
    panel->target = pos;
    panel->speed = strength;
    panel->onFinished = nullptr;
    panel->offsetDistance = length > 0 ? way / length * strength : glm::vec3(0);
    panel->SetEnabled(true);
    return panel;
}

void LerpPanel::AdvanceTowardsPosition() {
    glm::vec3 before = transform().LocalPosition();
    glm::vec3 next = before + Time::UnscaledDelta() * speed * offsetDistance;
    bool finished = next.y > target.y + 200 || offsetDistance == glm::vec3(0);
    if (finished) next = target, SetEnabled(false);
    transform().SetLocalPosition(next);
    if (auto* panel = Get<UIPanel>()) panel->SetClipOffset(panel->ClipOffset() - glm::vec2(next - before));
    if (auto* view = Get<UIScrollView>()) view->UpdateScrollbars();
    if (!finished) return;
    current = this;
    std::exchange(onFinished, {})();
    current = nullptr;
}
