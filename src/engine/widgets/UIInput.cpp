/*
 * Runs the text fields, of which at most one is selected, and tells whether the keyboard belongs
 * to a field or to somebody who waits for a single key. The selected field, the waiting taker and
 * the two times are shared by all fields. Typing and erasing go through SetText(), which applies
 * the limit, refreshes the label and reports the change.
 */
#include "engine/widgets/UIInput.h"

#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Window.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Time.h"
#include "engine/widgets/InputFocus.h"
#include "engine/widgets/UITouch.h"

namespace engine {
namespace {

Ref<UIInput> selected;
double leftAt = -1, takenAt = -1;
Callback<Key> nextKey;
// `Reset` sets the clock back, so old times could match again.
[[maybe_unused]] const bool forgets = (OnReset([] { leftAt = takenAt = -1, nextKey = {}; }), true);

}  // namespace

UIInput* UIInput::Selected() { return selected.Get(); }
// Stays true while the clock shows the time at which a field was left or a key taken, so that the
// same key press doesn't also trigger something else.
bool InputFocus::HasKeys() { return selected || nextKey || leftAt == Time::Unscaled(); }
// The new taker is stored before the earlier one hears, through Key::None, that it gets no key.
void InputFocus::TakeNextKey(Callback<Key> taker) { std::exchange(nextKey, std::move(taker))(Key::None); }
bool InputFocus::Give(Key key) {
    if (!nextKey) return false;
    leftAt = takenAt = Time::Unscaled();
    // Emptied before the call, so the taker can ask for another key.
    std::exchange(nextKey, {})(key);
    return true;
}
bool InputFocus::HasTakenKey() { return takenAt == Time::Unscaled(); }
bool UIInput::IsSelected() const { return selected.Get() == this; }

void UIInput::Created() {
    Object().GetOrAdd<UICollider>()->OnClick.Add(this, [this] { Select(true); });
    if (!label_) label_ = Object().GetInChildren<UILabel>(true);
    Show();
}
void UIInput::Disabled() { Select(false); }

void UIInput::SetLabel(Ref<UILabel> label) {
    label_ = label;
    // Show() switches the label between this colour and the hint's, so the label's own must be
    // kept.
    if (label_) textColor = label_->GetColor();
    Show();
}

void UIInput::Select(bool on) {
    if (on == IsSelected()) return;
    // The earlier field must be shown again after `selected` has changed, or it would keep its
    // caret.
    Ref<UIInput> before = on ? selected : nullptr;
    selected = on ? this : nullptr;
    if (!on) leftAt = Time::Unscaled();
    Window::SetTextInput(on);  // otherwise the system reports keys, but no characters
    if (before) before->Show();
    Show();
}

void UIInput::SetText(std::string text, bool notify) {
    if (characterLimit > 0) text = Utf8::Cut(text, 0, std::size_t(characterLimit));
    // Typing beyond the limit ends here: the text is cut back to what it was, and OnChange isn't
    // raised.
    if (text == text_) return Show();
    text_ = std::move(text);
    Show();
    if (notify) UITouch::Send(&Object(), [this] { OnChange(text_); });
}

void UIInput::Type(std::string_view text) {
    std::string added;
    // Drops control characters such as line breaks. Bytes from 128 up pass unless only digits are
    // allowed, so UTF-8 characters stay whole.
    for (char c : text)
        if (static_cast<unsigned char>(c) >= 32 && (!digitsOnly || (c >= '0' && c <= '9'))) added += c;
    if (!added.empty()) SetText(text_ + added);
}

void UIInput::Erase() {
    std::size_t length = Utf8::Length(text_);
    if (length) SetText(Utf8::Cut(text_, 0, length - 1));
}

void UIInput::Submit() {
    Select(false);  // first, because the handler may select another field
    if (OnSubmit.HasHandlers()) UITouch::Send(&Object(), [this] { OnSubmit(text_); });
    else InputFocus::SelectNext(*this);
}

bool InputFocus::SelectNext(UIInput& before) {
    bool isPast = false;
    for (SceneObject* beside : before.Object().Parent()->Children()) {
        auto* next = beside->Get<UIInput>();
        if (isPast && next && next->IsRunning()) return next->Select(true), true;
        isPast |= next == &before;
    }
    return false;
}

void InputFocus::Leave(UIInput& field) {
    field.Select(false);
    // Select(false) has just stored the time, which would make HasKeys() true for the rest of this
    // moment.
    leftAt = -1;
}

void UIInput::Update() {
    if (IsSelected() && Time::Unscaled() - shownCaret_ > 0.5) Show();
}

// Shows only the end of a long text, so that its letters stay large enough to read.
void UIInput::ShowWhileTyped(std::string text, bool caret) {
    constexpr float Smallest = 0.8f;
    // Measures with the caret even while it is hidden, so the text doesn't jump as it blinks. With
    // letters of size 30, characters are dropped from the front while the fitted size is below 24.
    auto isSmall = [&] {
        label_->SetText(UILabel::Plain(text) + "|");
        return label_->FittedLetterSize() < label_->LetterSize() * Smallest;
    };
    while (isSmall() && Utf8::Length(text) > 1) text = Utf8::Cut(text, 1, Utf8::Length(text));
    if (!caret) label_->SetText(UILabel::Plain(text));
}

void UIInput::Show() {
    if (!label_) return;
    // The caret shows in the first half of each second: 3.2 gives 6, which is even, and 3.7 gives
    // 7. At 3.7 the next line stores 3.5, so Update() refreshes the label just after 4.0.
    bool caret = IsSelected() && int(Time::Unscaled() * 2) % 2 == 0;
    shownCaret_ = double(int(Time::Unscaled() * 2)) / 2;
    std::string shown = password ? std::string(Utf8::Length(text_), '*') : text_;
    bool empty = shown.empty() && !IsSelected();
    label_->SetColor(empty ? hintColor : textColor);
    if (IsSelected()) ShowWhileTyped(std::move(shown), caret);
    else label_->SetText(UILabel::Plain(empty ? hint : shown));
}

}  // namespace engine
