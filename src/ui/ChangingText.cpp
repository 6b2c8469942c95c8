#include "ui/ChangingText.h"

#include "engine/widgets/UILabel.h"

void ChangingText::Show(UILabel& label, std::function<std::string()> text) {
    label.SetText(text());
    auto* own = label.Object().GetOrAdd<ChangingText>();
    own->_text = std::move(text);
    own->Enabled();
}

void ChangingText::Enabled() {
    if (_text) RestartRoutine("KeepUp", KeepUp());
}

Routine ChangingText::KeepUp() {
    constexpr float Pause = 1;
    for (;; co_await RealSeconds(Pause)) Get<UILabel>()->SetText(_text());
}
