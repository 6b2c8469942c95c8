/*
 * Declares a text field that keeps its real text apart from the label, which may show asterisks, a
 * hint or only the end of the text.
 */
#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/widgets/UILabel.h"

namespace engine {

// A text field with one line. Enter submits the text.
class UIInput : public Component {
public:
    Event<const std::string&> OnChange, OnSubmit;

    std::string hint;
    int characterLimit = 0;  // 0 means no limit
    // Both act on the way in or out: `password` masks only the label, and `digitsOnly` filters
    // Type() but not SetText().
    bool password = false, digitsOnly = false;
    Color textColor, hintColor{1, 1, 1, 0.5f};

    const std::string& Text() const { return text_; }
    void SetText(std::string text, bool notify = true);
    bool IsSelected() const;
    void Select(bool selected);
    void SetLabel(Ref<UILabel> label);

    static UIInput* Selected();
    void Type(std::string_view text);
    void Erase();
    void Submit();

    void Created() override;
    void Update() override;
    void Disabled() override;

private:
    void Show();
    void ShowWhileTyped(std::string text, bool caret);
    std::string text_;
    Ref<UILabel> label_;
    // Start of the half second in which the label was last refreshed.
    double shownCaret_ = 0;
};

}  // namespace engine

using engine::UIInput;
