#include "fight/hud/KeyCap.h"

#include <map>

#include "engine/input/Input.h"

LAYOUT_CLASS(KeyCap);

void KeyCap::Show(const std::string& key) {
    key_ = key, showsPad_ = false;
    labelKey->SetText(key);
}

void KeyCap::Update() {
    static const std::map<std::string, const char*, std::less<>> buttons{
        {"J", "X"}, {"K", "Y"}, {"L", "RB"}, {"SPACE", "A"}, {"TAB", "LB"}, {"U", "LT"}, {"I", "RT"}, {"O", "B"}};
    if (Input::UsesPad() == showsPad_) return;
    showsPad_ = !showsPad_;
    if (key_.empty()) key_ = labelKey->Text();
    auto button = buttons.find(key_);
    labelKey->SetText(showsPad_ && button != buttons.end() ? button->second : key_);
    Get<UIWidget>()->SetAlpha(showsPad_ && button == buttons.end() ? 0 : 1);
}
