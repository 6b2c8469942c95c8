#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// One line of what is new.
class PanelPopupNewsUpdateObject : public engine::UIView {
public:
    void EnableInfo(int index, const std::string& text);

protected:
    WIDGET(UILabel, labelInfo);
    WIDGET(SceneObject, dotSprite);
};

// What a newer version of the game brings, once after the update.
class PanelPopupNewsUpdate : public PopUpBase {
public:
    static void Open(const std::string& descKey);  // a text of lines with "^" between them, the first a heading

protected:
    WIDGET(UIGrid, tableInfo);

private:
    void ShowPopup(const std::string& text);
};
