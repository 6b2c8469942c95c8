#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

struct AsyncSetting;

// Asks for a name, for a new account or in place of the old one. It stays until the service has answered.
class PanelPopupLogin : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;  // without a body it tells how long a name must be

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelCreate);
    WIDGET(UIInput, inputName);
    WIDGET(UIButton, buttonCreate);
    WIDGET(SceneObject, buttonSocial);
    HANDLER(ShowLoginMessage);  // what is wrong with the name as it is typed
    HANDLER(OnButton_Create);
    HANDLER(OnButton_Social);  // who has an account finds his name there

private:
    static const AsyncSetting& loginSetting();
    bool CreateLogin(const std::string& name);
    void SetValidated(bool valid);
    void RefuseWord();  // tells so in its place, and leads home

    bool validated = false;
};
