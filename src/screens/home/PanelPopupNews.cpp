#include "screens/home/PanelPopupNews.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupNewsUpdateObject);
LAYOUT_CLASS(PanelPopupNewsUpdate);

namespace {

void CloseNews(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button != PopupButtonClick::CloseButtonClick && popup) popup->ClosePopup(true);
}

}  // namespace

void PanelPopupNewsUpdateObject::EnableInfo(int index, const std::string& text) {
    labelInfo->SetText(text);
    dotSprite->SetActive(index > 0);
}

void PanelPopupNewsUpdate::Open(const std::string& descKey, const std::string& textureURL) {
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupNewsUpdate>("PanelPopupNewsUpdate", "", CloseNews);
    if (popup) popup->ShowPopup(Localize(descKey), textureURL);
}

void PanelPopupNewsUpdate::ShowPopup(const std::string& text, const std::string& textureURL) {
    UISounds::Play("Popup");
    if (!textureURL.empty()) textureUpdate->SetPicture(textureURL);
    int index = 0;
    for (const std::string& line : Split(text, "^")) {
        auto* row = Layout::Create<PanelPopupNewsUpdateObject>("03_UI_Assets/Prefabs/Popup/PanelPopupNewsUpdateObject",
                                                               &tableInfo->Object());
        if (row) row->EnableInfo(index++, line);
    }
    tableInfo->Reposition();
}
