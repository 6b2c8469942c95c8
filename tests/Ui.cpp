#include "Ui.h"

#include <algorithm>
#include <vector>

#include "Test.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/UISteady.h"
#include "engine/widgets/Widgets.h"
#include "screens/frame/MainButton.h"
#include "tester/Walkthrough.h"
#include "ui/PopUpBase.h"
#include "ui/widgets/NewsBadge.h"

engine::UIView* Ui::Find(std::string_view panel) { return Walkthrough::Find(panel); }

// Waits until a popup accepts presses, for a second at most. A popup that appears by itself ignores them at first, so
// that the player can notice it.
static void Look(std::string_view panel) {
    for (int frames = 0; frames < 60; ++frames, engine::Frame()) {
        engine::UIView* view = Walkthrough::Find(panel);
        auto* steady = view && view->Get<PopUpBase>() ? view->Get<engine::UISteady>() : nullptr;
        if (!steady || steady->HearsPresses()) return;
    }
}

bool Ui::CanPress(std::string_view panel, std::string_view button) {
    Look(panel);
    glm::vec2 place(0);
    return Walkthrough::Reach(panel, button, place).empty();
}

bool Ui::Press(std::string_view panel, std::string_view button) {
    Look(panel);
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

int Ui::Badge(std::string_view panel, std::string_view badge) {
    engine::UIView* view = Find(panel);
    SceneObject* node = view ? view->Object().FindChild(badge) : nullptr;
    if (!node) ADD_FAILURE() << panel << " has no " << badge;
    return node ? node->Get<NewsBadge>()->Count() : 0;
}

std::string Ui::Unreached() {
    auto center = [](UICollider& touch) { return glm::vec2(touch.transform().ToWorld({touch.Area().Center(), 0})); };
    std::vector<UICollider*> all, found;
    for (auto* touch : FindAll<UICollider>())
        if (MainButton::Next(nullptr, center(*touch) - glm::vec2(21, 0), {1, 0}) == touch) all.push_back(touch);
    if (all.empty()) return "nothing can be pressed";
    found = {all.front()};
    for (std::size_t i = 0; i < found.size(); ++i)
        for (glm::vec2 way : {glm::vec2(1, 0), glm::vec2(-1, 0), glm::vec2(0, 1), glm::vec2(0, -1)}) {
            UICollider* next = MainButton::Next(found[i], center(*found[i]), way);
            if (next && !std::ranges::count(found, next)) found.push_back(next);
        }
    std::string missing;
    for (UICollider* touch : all)
        if (!std::ranges::count(found, touch)) missing += touch->Object().Path() + " ";
    return missing;
}
