#pragma once
#include "ui/PopUpBase.h"

// Shows all texts as they are, so the caller must translate them.
class PanelPopupOk : public PopUpBase {
public:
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
