// Passes touches, the mouse wheel, keys and typed text from the window to the widgets.
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "engine/widgets/InputFocus.h"
#include "engine/widgets/UIInput.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UIScrollView.h"
#include "engine/widgets/UITouch.h"

namespace engine {
namespace {

struct FocusWatch : Component {
    void Focused(bool focused) override {
        if (!focused) UITouch::CancelAll();
    }
};

struct PointWatch : Component {
    void Update() override {
        constexpr double Rest = 0.35;
        if (Input::Pointer() != place) place = Input::Pointer(), since = Time::Unscaled(), told = false;
        // `OnPointed` is for a mouse that rests on a widget, not for a press.
        if (!Input::Fingers().empty()) told = true;
        if (told || since < 0 || Time::Unscaled() < since + Rest) return;
        told = true;
        if (UICollider* under = UICollider::Pointed(place)) under->OnPointed();
    }
    glm::vec2 place{0, 0};
    double since = -1;  // when the mouse last moved; negative until it has moved for the first time
    bool told = false;
};

// Keys that leave a text field: up, down and the keys that turn pages, because the field has a single line, and the
// directions and shoulders of a gamepad, because a gamepad can't type.
bool LeadsOut(Key key) {
    static constexpr Key ways[] = {
        Key::Up,      Key::Down,    Key::PageUp,          Key::PageDown,         Key::PadUp,
        Key::PadDown, Key::PadLeft, Key::PadShoulderLeft, Key::PadShoulderRight, Key::PadRight};
    return std::ranges::count(ways, key) > 0;
}

void Listen(UIRoot& root) {
    root.Object().Add<FocusWatch>();
    root.Object().Add<PointWatch>();
    Input::OnFinger.Add(&root, [](const Finger& finger) {
        if (finger.phase == FingerPhase::Began) UITouch::Down(finger.id, finger.position);
        else if (finger.phase == FingerPhase::Ended) UITouch::Up(finger.id, finger.position);
        else UITouch::Move(finger.id, finger.position);
    });
    Input::OnWheel.Add(&root, [](float notches) {
        UICollider* under = UICollider::Find(Input::Pointer());
        if (auto* view = under ? under->Object().GetInParents<UIScrollView>() : nullptr) view->Scroll(notches);
    });
    Input::OnText.Add(&root, [](const std::string& text) {
        if (UIInput* input = UIInput::Selected()) input->Type(text);
    });
    Input::OnKey.Add(&root, [](Key key, bool down) {
        if (down && InputFocus::Give(key)) return;
        UIInput* input = down ? UIInput::Selected() : nullptr;
        if (input && key == Key::Backspace) input->Erase();
        if (input && (key == Key::Return || key == Key::PadSouth)) input->Submit();
        if (input && (LeadsOut(key) || (key == Key::Tab && !InputFocus::SelectNext(*input)))) InputFocus::Leave(*input);
        if (!input || !Input::IsHeld(Key::Control)) return;
        if (key == Key::V) input->Type(Window::CopiedText());
        if (key == Key::C && !input->password) Window::CopyText(input->Text());
    });
}
[[maybe_unused]] const bool listens = (UIRoot::OnCreated.Add(Listen), true);

}  // namespace
}  // namespace engine
