#include "ui/PanelPopupYesNo.h"

#include "engine/widgets/LayoutHost.h"

LAYOUT_CLASS(PanelPopupYesNo);

void PanelPopupYesNo::ShowPopup(const std::string& titleKey, const std::string& infoKey, const std::string& leftKey,
                                const std::string& rightKey, bool a_bHideCloseButton, bool positive) {
    labelTitle->SetText(titleKey);
    labelInfo->SetText(infoKey);
    labelButtonLeft->SetText(leftKey);
    labelButtonRight->SetText(rightKey);
    buttonRight->SetSprite(!positive ? "ButtonRed" : enterSaysYes ? "ButtonGold" : "ButtonBlue");
    labelButtonRight->SetFont(positive && enterSaysYes ? "buttonDark" : "button");
    buttonClose->SetActive(!a_bHideCloseButton);
}

void PanelPopupYesNo::ShowPopup(const std::string& titleKey, const std::string& infoKey, bool hideClodeBtn,
                                bool positive) {
    ShowPopup(titleKey, infoKey, LayoutHost::Translate("k_BUTTON_NO"), LayoutHost::Translate("k_BUTTON_YES"),
              hideClodeBtn, positive);
}

void PanelPopupYesNo::ShowTexts(const PopupTexts& texts) {
    auto orElse = [](const std::string& text, const char* key) {
        return text.empty() ? LayoutHost::Translate(key) : text;
    };
    ShowPopup(texts.title, texts.body, orElse(texts.left, "k_BUTTON_NO"), orElse(texts.right, "k_BUTTON_YES"),
              !texts.closeButton, !texts.isDangerous);
}
