#include "screens/start/PanelPopupEula.h"

#include <utility>

#include "config/Localization.h"
#include "engine/render/Window.h"
#include "ui/PlayerFolder.h"

LAYOUT_CLASS(PanelPopupEula);

void PanelPopupEula::Open(const char* title, const char* text) {
    PopupManager::Open<PanelPopupEula>([](const std::string&, PopupButtonClick button, PopUpBase* shown) {
        if (button != PopupButtonClick::CloseButtonClick) shown->ClosePopup(true);
    }).ShowPopup(Localize(title), Localize(text, PlayerFolder()), "", {});
}

void PanelPopupEula::ShowPopup(const std::string& title, const std::string& info, const std::string& tag,
                               PopupCallback callback) {
    Header->SetText(title);
    labelInfo->SetText(info);
    strtag = tag;
    _callback = std::move(callback);
    scrollInfo->ResetPosition();
}

void PanelPopupEula::OnButton_URL() {
    std::string address = labelInfo->LinkAt(UITouch::Current().position);
    if (!address.empty()) engine::Window::OpenAddress(address);
}
void PanelPopupEula::OnButton_Override(bool accept) {
    if (auto answer = std::exchange(_callback, {})) answer(accept, strtag);
}
