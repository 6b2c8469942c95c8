#include "ui/PanelPopupYesNo.h"

#include "engine/widgets/Layout.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupYesNo);

void PanelPopupYesNo::ShowPopup(const std::string& titleKey, const std::string& infoKey, const std::string& leftKey,
                                const std::string& rightKey, bool a_bHideCloseButton, bool positive) {
    UISounds::Play("Popup");
    labelTitle->SetText(titleKey);
    labelInfo->SetText(infoKey);
    labelButtonLeft->SetText(leftKey);
    labelButtonRightNegative->SetText(rightKey);
    labelButtonRightPositive->SetText(rightKey);
    objButtonPositive->SetActive(positive);
    objButtonNegative->SetActive(!positive);
    buttonClose->SetActive(!a_bHideCloseButton);
}

void PanelPopupYesNo::ShowPopup(const std::string& titleKey, const std::string& infoKey, bool hideClodeBtn,
                                bool positive) {
    ShowPopup(titleKey, infoKey, Layout::Translate("k_BUTTON_NO"), Layout::Translate("k_BUTTON_YES"), hideClodeBtn,
              positive);
}

void PanelPopupYesNo::ShowTexts(const PopupTexts& texts) {
    ShowPopup(texts.title, texts.body, texts.left, texts.right, !texts.closeButton, true);
}
