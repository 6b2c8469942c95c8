#pragma once
#include "ui/PopUpBase.h"

// A title, a text, a left "no" and a right "yes". That one is golden when the keys press it, and red when it is
// dangerous. A close button stands there only where it means something else than "no".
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
