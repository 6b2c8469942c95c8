#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// Name and password of the account that a player has beside his profile. Tells the opener, as its middle button, once
// he is signed in.
class PanelPopupSocialLogin : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;
    HANDLER(OnButton_Login);
    HANDLER(OnButton_Create);

protected:
    WIDGET(UIInput, inputName);
    WIDGET(UIInput, inputPassword);
    WIDGET(UILabel, labelAnswer);

private:
    void Enter(bool isNew);
    bool _isAsked = false;
};
