#include "engine/widgets/ViewWires.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/widgets/Widgets.h"

namespace engine {
namespace {

// The text for a slider's position from 0 to 1. `names` is empty unless the value is an enumeration.
std::string TextAt(const std::vector<std::string>& names, float share) {
    if (names.empty()) return NumberText(share);
    return names[std::size_t(share * float(names.size() - 1) + 0.5f)];
}
float ShareOf(const std::vector<std::string>& names, const std::string& text) {
    if (names.size() < 2) return ParseFloat(text);
    return float(std::ranges::find(names, text) - names.begin()) / float(names.size() - 1);
}

}  // namespace

bool ViewWires::Keep(UIView& view, const std::string& value, SceneObject& node) {
    auto change = [&view, value](const std::string& text) { view.SetValue(value, text); };
    std::function<void(const std::string&)> show;
    if (auto* toggle = node.Get<UIToggle>()) {
        show = [toggle](const std::string& text) { toggle->SetOn(text == "true", false); };
        toggle->OnChange.Add(this, [change](bool on) { change(on ? "true" : "false"); });
    } else if (auto* input = node.Get<UIInput>()) {
        show = [input](const std::string& text) { input->SetText(text, false); };
        input->OnChange.Add(this, change);
    } else if (auto* bar = node.Get<UIProgressBar>()) {
        std::vector<std::string> names = view.ValueNames(value);
        show = [=](const std::string& text) { bar->SetValue(ShareOf(names, text), false); };
        bar->OnChange.Add(this, [=](float share) { change(TextAt(names, share)); });
    } else if (auto* label = node.Get<UILabel>()) {
        show = [label](const std::string& text) { label->SetText(text); };
    } else return false;
    wires_.push_back({view, value, &node, std::move(show), {}});
    return true;
}

void ViewWires::Show(UIView& view, const std::string& value, const std::string& texts, SceneObject& node) {
    auto show = [&node, wanted = Split(texts, '|')](const std::string& text) {
        node.SetActive(std::ranges::count(wanted, text) > 0);
    };
    wires_.push_back({view, value, &node, show, {}});
}

void ViewWires::LateUpdate() {
    for (Wire& wire : wires_) {
        std::string text = wire.view.ValueText(wire.value);
        if (wire.shown == text || !wire.node) continue;
        wire.shown = text;
        wire.show(text);
    }
    // Loops over a copy, because a press may destroy this view.
    for (const Shortcut& shortcut : std::vector<Shortcut>(keys_))
        if (Input::WasPressed(shortcut.key) && !UIInput::Selected() && shortcut.button && shortcut.button->CanTouch())
            shortcut.button->Get<UIButton>()->Click();
}

}  // namespace engine
