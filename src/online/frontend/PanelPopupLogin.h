#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

struct AsyncSetting;

// Asks for a name, for a new account or in place of the old one. It stays until the service has answered.
class PanelPopupLogin : public PopUpBase {
public:
    void ShowPopup(const std::string& title, Callback<const std::string&> named, bool isUpdate);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelCreate);
    WIDGET(UIInput, inputName);
    WIDGET(UIButton, buttonCreate);
    HANDLER(ShowLoginMessage);  // what is wrong with the name as it is typed
    HANDLER(OnButton_Create);

private:
    static const AsyncSetting& loginSetting();
    bool CreateLogin(const std::string& name);
    void SetValidated(bool valid);
    void RefuseWord();  // tells so in its place, and leads home

    Callback<const std::string&> _callback;
    bool validated = false;
};
