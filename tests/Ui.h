#pragma once
#include <string>
#include <string_view>

namespace engine {
class UIView;
}  // namespace engine

// Uses the screens like a player: a press touches the screen where the button is.
class Ui {
public:
    // Presses a button. `panel` is a panel's class or resource, and `button` a handler or node:
    // Press("PanelPopupYesNo", "OnButton_Right"). Fails the test if that button is hidden, disabled, off the screen or
    // covered.
    bool Press(std::string_view panel, std::string_view button);
    // Returns whether Press would work. Doesn't press the button, and never fails the test.
    bool CanPress(std::string_view panel, std::string_view button);
    std::string Text(std::string_view panel, std::string_view label);
    // Returns the number on a badge, or NewsBadge::Dot if it shows only a dot.
    int Badge(std::string_view panel, std::string_view badge = "widgetBadge");
    engine::UIView* Find(std::string_view panel);  // null if the panel isn't visible
    // The buttons that a finger can press but the arrow keys can't reach. Should be empty.
    std::string Unreached();
};
