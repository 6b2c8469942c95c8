#include "ui/MainButton.h"

#include "engine/input/Input.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UISprite.h"

UIButton* MainButton::Find() {
    for (auto* button : FindAll<UIButton>()) {
        auto* look = button->Get<UISprite>();
        auto* touch = button->Get<UICollider>();
        if (!look || !touch || look->SpriteName() != "ButtonGold" || !button->IsRunning()) continue;
        if (UITouch::Find(glm::vec2(touch->transform().ToWorld({touch->Area().Center(), 0}))) == touch) return button;
    }
    return nullptr;
}

void MainButton::ReadKeys() {
    if (!Input::WasPressed(Key::Return) && !Input::WasPressed(Key::PadSouth)) return;
    if (engine::UIInput::Selected()) return;  // that one is told what was typed
    if (UIButton* button = Find()) button->Click();
}
