#include "ui/PopUp.h"

#include "config/Localization.h"
#include "ui/PopUpBase.h"

static const char* CommandOf(PopupButtonClick button) {
    switch (button) {
        case PopupButtonClick::LeftButtonClick:
            return "no";
        case PopupButtonClick::CenterButtonClick:
            return "ok";
        case PopupButtonClick::RightButtonClick:
            return "yes";
        default:
            return "escape";
    }
}

void PopUp::Show(std::string_view name, const std::string& text, Callback<const std::string&> OnCommand) {
    PopupTexts texts{.title = text, .tellsBackKey = true};
    if (name == OK) texts.center = Localize("k_BUTTON_OK");
    else texts.left = Localize("k_BUTTON_NO"), texts.right = Localize("k_BUTTON_YES");
    PopupManager::Ask(name == OK ? "PanelPopupOk" : "PanelPopupYesNo", std::string(name), texts,
                      [OnCommand](const std::string&, PopupButtonClick button, PopUpBase* shown) {
                          if (button != PopupButtonClick::CloseButtonClick) shown->ClosePopup(true);
                          OnCommand(CommandOf(button));
                      });
}
