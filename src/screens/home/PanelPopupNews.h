#pragma once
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
    // A text of lines with "^" between them, the first a heading, and the address of a picture.
    static void Open(const std::string& descKey, const std::string& textureURL);

private:
    WIDGET(UITexture, textureUpdate);  // the layout's own, until the other one is there
    WIDGET(UIGrid, tableInfo);

    void ShowPopup(const std::string& text, const std::string& textureURL);
};
