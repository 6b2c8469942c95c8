#include "Ui.h"

#include "Test.h"
#include "app/Walkthrough.h"
#include "engine/widgets/Widgets.h"

engine::UIView* Ui::Find(std::string_view panel) { return Walkthrough::Find(panel); }

bool Ui::CanPress(std::string_view panel, std::string_view button) {
    glm::vec2 place(0);
    return Walkthrough::Reach(panel, button, place).empty();
}

bool Ui::Press(std::string_view panel, std::string_view button) {
    std::string reason = Walkthrough::Press(panel, button);
    if (!reason.empty()) ADD_FAILURE() << reason;
    return reason.empty();
}

std::string Ui::Text(std::string_view panel, std::string_view label) {
    engine::UIView* view = Find(panel);
    SceneObject* node = view ? view->Object().FindChild(label) : nullptr;
    auto* found = node ? node->Get<UILabel>() : nullptr;
    if (!found) ADD_FAILURE() << panel << " has no label " << label;
    return found ? found->Text() : "";
}
