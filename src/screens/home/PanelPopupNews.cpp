#include "screens/home/PanelPopupNews.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"

LAYOUT_CLASS(PanelPopupNewsUpdateObject);
LAYOUT_CLASS(PanelPopupNewsUpdate);

static void CloseNews(const std::string&, PopupButtonClick button, PopUpBase* popup) {
    if (button != PopupButtonClick::CloseButtonClick && popup) popup->ClosePopup(true);
}

void PanelPopupNewsUpdateObject::EnableInfo(int index, const std::string& text) {
    labelInfo->SetText(text);
    dotSprite->SetActive(index > 0);
}

void PanelPopupNewsUpdate::Open(const std::string& descKey, const std::string& textureURL) {
    PopupManager::Open<PanelPopupNewsUpdate>(CloseNews).ShowPopup(Localize(descKey), textureURL);
}

void PanelPopupNewsUpdate::ShowPopup(const std::string& text, const std::string& textureURL) {
    if (!textureURL.empty()) textureUpdate->SetPicture(textureURL);
    int index = 0;
    for (const std::string& line : Split(text, "^")) {
        Layout::Make<PanelPopupNewsUpdateObject>(*tableInfo).EnableInfo(index++, line);
    }
    tableInfo->Reposition();
}
