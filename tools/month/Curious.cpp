#include "month/Curious.h"

#include <fmt/format.h>

#include <vector>

#include "app/GameManager.h"
#include "app/Walkthrough.h"
#include "engine/base/Text.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/Widgets.h"
#include "fight/match/Fight.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"

namespace {

glm::vec2 Center(const UICollider& touch) { return glm::vec2(touch.transform().ToWorld({touch.Area().Center(), 0})); }

// By its screen and what it does: the tenth tile of a list is no news.
std::string NameOf(const UICollider& touch) {
    auto* view = touch.Object().GetInParents<engine::UIView>();
    auto unnumbered = [](std::string name) {
        return name.erase(0, std::min(name.find_first_not_of("0123456789"), name.size()));
    };
    return (view ? unnumbered(view->Object().name) : "") + "/" + touch.handler + "/" + unnumbered(touch.Object().name);
}

// He stays, and keeps what he has.
bool IsFinal(const std::string& name) {
    for (const char* word : {"Delete", "Logout", "SignOut"})
        if (name.find(word) != std::string::npos) return true;
    return false;
}

}  // namespace

UICollider* Curious::Choose() {
    std::vector<UICollider*> least;
    int count = 0;
    for (auto* touch : engine::FindAll<UICollider>()) {
        auto* button = touch->Get<UIButton>();
        std::string name = NameOf(*touch);
        if (touch->handler.empty() && !touch->Get<UIInput>()) continue;
        if ((button && !button->IsEnabled()) || IsFinal(name) || UITouch::Find(Center(*touch)) != touch) continue;
        int now = pressed_[name];
        if (least.empty() || now < count) least.clear(), count = now;
        if (now == count) least.push_back(touch);
    }
    return least.empty() ? nullptr : chance_.Pick(least);
}

void Curious::GoElsewhere() {
    for (int i = 0; i < 5 && PopupManager::Instance && PopupManager::Instance->PopupActive(); ++i)
        Walkthrough::Hold(engine::Key::Escape), engine::RunFrames(30);
    Walkthrough::Press("PanelMenuNavigation", fmt::format("Nav_{}", chance_.Range(0, 7)));
    engine::RunFrames(90);
}

void Curious::Look(int presses) {
    for (int i = 0; i < presses; ++i) {
        if (i % 40 == 0) GoElsewhere();
        UICollider* touch = Choose();
        if (!touch) {  // the way back
            if (!PanelConnectingEvents::isActive) Walkthrough::Hold(engine::Key::Escape);
            engine::RunFrames(30);
            continue;
        }
        ++pressed_[NameOf(*touch)];
        glm::vec2 place = Center(*touch);
        UITouch::Down(0, place), engine::Frame();
        UITouch::Up(0, place), engine::RunFrames(45);
        if (auto* input = UIInput::Selected()) input->Type("Rusty"), engine::RunFrames(5);
        if (GameManager::State() == eGameState::GAME && Fight::Current().IsGoingOn() && chance_.Chance(0.3f))
            Walkthrough::Fight(300);
    }
}
