#include "ui/GoldenChoice.h"

#include <algorithm>

#include "engine/input/Input.h"

using engine::Input;
using engine::Key;

void GoldenChoice::Add(engine::UISprite& button, engine::UILabel& text) {
    choices_.push_back({&button, &text});
    Paint();
}

void GoldenChoice::ReadKeys() {
    int way = int(Input::WasPressed(Key::Right) || Input::WasPressed(Key::PadRight)) -
              int(Input::WasPressed(Key::Left) || Input::WasPressed(Key::PadLeft));
    if (way == 0 || choices_.empty()) return;
    golden_ = std::clamp(golden_ + way, 0, int(choices_.size()) - 1);
    Paint();
}

void GoldenChoice::Paint() {
    for (int i = 0; i < int(choices_.size()); ++i) {
        Choice& choice = choices_[std::size_t(i)];
        choice.button->SetSprite(i == golden_ ? "ButtonGold" : "ButtonBlue");
        choice.text->SetFont(i == golden_ ? "buttonDark" : "button");
    }
}
