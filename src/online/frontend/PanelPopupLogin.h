#pragma once
#include "engine/widgets/Widgets.h"
#include "online/frontend/RegexCheck.h"
#include "ui/PopUpBase.h"

// Asks for a name, for a new account or in place of the old one.
class PanelPopupLogin : public PopUpBase {
public:
    void ShowPopup(const std::string& title, Callback<const std::string&> named, const AsyncSetting& rule);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UIInput, inputName);
    HANDLER(OnButton_Submit);

private:
    Callback<const std::string&> named_;
    AsyncSetting rule_;
};
