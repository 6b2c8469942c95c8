#pragma once
#include "ui/PopUpBase.h"

// A title, a text and one button. All texts are shown as they are: callers pass localised ones.
class PanelPopupOk : public PopUpBase {
public:
    void ShowPopup(const std::string& titleKey, const std::string& infoKey, bool scrolltoTop = false);
    void ShowPopup(const std::string& titleKey, const std::string& infoKey, const std::string& btnKey,
                   bool ShowCloseButton);
    void ShowTexts(const PopupTexts& texts) override;
    void AnimateBodyText(const std::string& text);
    void HideButton();

protected:
    WIDGET(UILabel, labelTitle, Optional);
    WIDGET(UILabel, labelInfo, Optional);
    WIDGET(UILabel, labelButton, Optional);
    WIDGET(SceneObject, buttonClose, Optional);
    WIDGET(SceneObject, buttonCenter, Optional);
    WIDGET(UIScrollView, scrollView, Optional);
};
