#pragma once
#include "ui/PopUpBase.h"

// Has "no" on the left and "yes" on the right.
class PanelPopupYesNo : public PopUpBase {
public:
    void ShowPopup(const std::string& titleKey, const std::string& infoKey, const std::string& leftKey,
                   const std::string& rightKey, bool a_bHideCloseButton, bool positive);
    void ShowPopup(const std::string& titleKey, const std::string& infoKey, bool hideClodeBtn, bool positive);
    void ShowTexts(const PopupTexts& texts) override;

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelButtonLeft);
    WIDGET(UILabel, labelButtonRight);
    WIDGET(UISprite, buttonRight);
    WIDGET(SceneObject, buttonClose);
};
