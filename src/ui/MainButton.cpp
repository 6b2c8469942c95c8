#include "ui/MainButton.h"

#include <glm/geometric.hpp>

#include "app/GameManager.h"
#include "engine/input/Input.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UISprite.h"
#include "engine/widgets/UIToggle.h"
#include "ui/UIManager.h"

namespace {

struct Choice {
    Ref<UICollider> touch;
    Ref<SceneObject> frame;
};
Choice& Chosen() {
    static Choice choice;
    [[maybe_unused]] static const bool once = (engine::OnReset([] { choice = {}; }), true);
    return choice;
}

glm::vec2 CenterOf(UICollider& touch) { return glm::vec2(touch.transform().ToWorld({touch.Area().Center(), 0})); }
bool CanPress(UICollider& touch) { return touch.IsRunning() && UITouch::Find(CenterOf(touch)) == &touch; }

void Choose(UICollider* touch) {
    Choice& choice = Chosen();
    if (choice.frame) Destroy(choice.frame.Get());
    choice = {touch, nullptr};
    if (!touch) return;
    choice.frame = SceneObject::New("_chosen", &touch->Object());
    auto* frame = choice.frame->Add<UISprite>();
    frame->SetSprite("SquadFrameSelect");
    frame->SetSize({touch->Area().Width() + 24, touch->Area().Height() + 24});
    frame->SetPlace(touch->Area().Center());
}

// The nearest one in that direction; what lies aside counts as farther off.
void Move(glm::vec2 way) {
    UICollider* from = Chosen().touch.Get();
    if (!from)
        if (UIButton* main = MainButton::Find()) from = main->Get<UICollider>();
    UICollider* best = nullptr;
    float bestScore = 1e9f;
    for (auto* touch : FindAll<UICollider>()) {
        if (touch == from || !(touch->Get<UIButton>() || touch->Get<UIToggle>())) continue;
        glm::vec2 to = CenterOf(*touch) - (from ? CenterOf(*from) : glm::vec2(0));
        float along = glm::dot(to, way), aside = glm::length(to - way * along);
        float score = along + 2.5f * aside;
        if (along < 20 || score >= bestScore || !CanPress(*touch)) continue;
        best = touch, bestScore = score;
    }
    if (best) Choose(best);
}

}  // namespace

UIButton* MainButton::Find() {
    for (auto* button : FindAll<UIButton>()) {
        auto* look = button->Get<UISprite>();
        auto* touch = button->Get<UICollider>();
        if (look && touch && look->SpriteName() == "ButtonGold" && button->IsRunning() && CanPress(*touch))
            return button;
    }
    return nullptr;
}

void MainButton::ReadKeys() {
    bool steers = GameManager::State() == eGameState::GAME && UIManager::StateGame() == UIManager::GameState::FIGHT;
    UICollider* chosen = Chosen().touch.Get();
    if (Chosen().frame && (steers || !Input::Fingers().empty() || !chosen || !CanPress(*chosen)))
        Choose(chosen = nullptr);
    if (engine::UIInput::Selected()) return;  // that one is told what was typed
    auto pressed = [](Key key, Key pad) { return Input::WasPressed(key) || Input::WasPressed(pad); };
    if (!steers) {
        if (pressed(Key::Left, Key::PadLeft)) Move({-1, 0});
        if (pressed(Key::Right, Key::PadRight)) Move({1, 0});
        if (pressed(Key::Up, Key::PadUp)) Move({0, 1});
        if (pressed(Key::Down, Key::PadDown)) Move({0, -1});
    }
    if (!pressed(Key::Return, Key::PadSouth)) return;
    UIButton* button = chosen ? chosen->Get<UIButton>() : Find();
    if (button) button->Click();
    else if (chosen) chosen->OnClick();
}
