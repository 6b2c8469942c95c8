#include "screens/fight/KeyCap.h"

#include "engine/widgets/InputFocus.h"
#include "ui/settings/PlayerControls.h"

LAYOUT_CLASS(KeyCap);

void KeyCap::Bound() {
    PlayerControls::OnChange.Add(this, &KeyCap::Refresh);
    Input::OnLabels.Add(this, &KeyCap::Refresh);
    if (auto* button = Get<UIButton>()) button->OnClick.Add(this, &KeyCap::Change);
    Show(labelKey->Text());
}

void KeyCap::Show(const std::string& key) {
    usual_ = PlayerControls::OnCap(key, false);
    if (usual_ == Key::None) labelKey->SetText(key);
    else Refresh();
}

void KeyCap::Update() {
    if (Input::UsesPad() != showsPad_ || Input::HasTouch() != isTouched_) Refresh();
}

void KeyCap::Disabled() {
    if (waits_) InputFocus::TakeNextKey({});
}

void KeyCap::Refresh() {
    showsPad_ = Input::UsesPad(), isTouched_ = Input::HasTouch();
    if (usual_ == Key::None) return;
    labelKey->SetText(waits_ ? "?" : PlayerControls::NameOnCap(PlayerControls::Chosen(Shown())));
    bool isOnStick = !showsStick && Shown() >= Key::PadLeft && Shown() <= Key::PadDown;
    Get<UIWidget>()->SetAlpha((isOnStick || isTouched_) && !Get<UIButton>() ? 0 : 1);
}

Key KeyCap::Shown() const {
    Key button = showsPad_ ? PlayerControls::ButtonFor(usual_) : Key::None;
    return button == Key::None ? usual_ : button;
}

void KeyCap::Change() {
    Key usual = Shown();
    if (!PlayerControls::MayChoose(usual, usual) || waits_) return;
    waits_ = true, Refresh();
    InputFocus::TakeNextKey({this, [this, usual](Key pressed) {
                                 waits_ = false, Refresh();
                                 PlayerControls::Choose(usual, pressed);
                             }});
}
