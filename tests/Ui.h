#pragma once
#include <string>
#include <string_view>

namespace engine {
class SceneObject;
class UIView;
}  // namespace engine

// The screens as a player meets them: a press goes through the same search for what lies under the finger.
class Ui {
public:
    // By the name of a panel's class or resource, and of the handler or the node: Press("PanelPopupYesNo",
    // "OnButton_Right"). Fails the test when that button is hidden, disabled, off the screen or covered.
    bool Press(std::string_view panel, std::string_view button);
    bool CanPress(std::string_view panel, std::string_view button);  // does not fail, and presses nothing
    std::string Text(std::string_view panel, std::string_view label);
    int Badge(std::string_view panel,
              std::string_view badge = "widgetBadge");  // how much can be taken there; NewsBadge::Dot: something is new
    engine::UIView* Find(std::string_view panel);       // shown ones only; null when there is none
    std::string Unreached();  // what a finger can press now, and the arrow keys don't find; empty: nothing
};
