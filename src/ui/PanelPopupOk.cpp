#include "ui/PanelPopupOk.h"

#include "engine/widgets/LayoutHost.h"

LAYOUT_CLASS(PanelPopupOk);

static void Write(const Ref<UILabel>& label, const std::string& text) {
    if (label) label->SetText(text);
}

void PanelPopupOk::ShowPopup(const std::string& titleKey, const std::string& infoKey, const std::string& btnKey,
                             bool ShowCloseButton) {
    Write(labelTitle, titleKey);
    Write(labelInfo, infoKey);
    Write(labelButton, btnKey);
    if (!ShowCloseButton) SetActive(buttonClose, false);
    if (scrollView) scrollView->ResetPosition();
}

void PanelPopupOk::AnimateBodyText(const std::string& text) { Write(labelInfo, text); }
void PanelPopupOk::HideButton() {
    SetActive(buttonCenter, false);
    if (labelInfo) labelInfo->SetPlace({0, -40}), labelInfo->SetHeight(400);
}

// Adds an "OK" button if there would be no other way to close the popup.
void PanelPopupOk::ShowTexts(const PopupTexts& texts) {
    bool isNamed = !texts.center.empty() || texts.closeButton;
    ShowPopup(texts.title, texts.body, isNamed ? texts.center : LayoutHost::Translate("k_BUTTON_OK"),
              texts.closeButton);
    if (isNamed && texts.center.empty()) HideButton();
}
