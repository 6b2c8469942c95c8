#include "Ui.h"

#include <fmt/format.h>

#include "Test.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"

engine::UIView* Ui::Find(std::string_view panel) {
    for (auto* view : FindAll<engine::UIView>())
        if (view->Object().name == panel || Layout::ShortName(typeid(*view)) == panel) return view;
    return nullptr;
}

// Where to press, or why it can't be done.
std::string Ui::Reach(std::string_view panel, std::string_view button, float& x, float& y) {
    engine::UIView* view = Find(panel);
    if (!view) return fmt::format("{} is not shown", panel);
    std::string reason = fmt::format("{} has no {} that is shown", panel, button);
    for (auto* collider : view->Object().GetAllInChildren<UICollider>()) {
        if (collider->handler != button && collider->Object().name != button) continue;
        glm::vec3 center = collider->transform().ToWorld({collider->Area().Center(), 0});
        x = center.x, y = center.y;
        auto* own = collider->Get<UIButton>();
        UICollider* found = UITouch::Find({x, y});
        if (own && !own->IsEnabled()) reason = fmt::format("{} of {} is disabled", button, panel);
        else if (found != collider)
            reason = fmt::format("{} of {} is covered by {}", button, panel,
                                 found ? found->Object().Path() : "nothing: it is off the screen");
        else return {};
    }
    return reason;
}

bool Ui::CanPress(std::string_view panel, std::string_view button) {
    float x = 0, y = 0;
    return Reach(panel, button, x, y).empty();
}

bool Ui::Press(std::string_view panel, std::string_view button) {
    float x = 0, y = 0;
    std::string reason = Reach(panel, button, x, y);
    if (!reason.empty()) {
        ADD_FAILURE() << reason;
        return false;
    }
    UITouch::Down(0, {x, y});
    engine::Frame();
    UITouch::Up(0, {x, y});
    engine::Frame();
    return true;
}

std::string Ui::Text(std::string_view panel, std::string_view label) {
    engine::UIView* view = Find(panel);
    SceneObject* node = view ? view->Object().FindChild(label) : nullptr;
    auto* found = node ? node->Get<UILabel>() : nullptr;
    if (!found) ADD_FAILURE() << panel << " has no label " << label;
    return found ? found->Text() : "";
}
