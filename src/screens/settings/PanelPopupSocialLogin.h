#pragma once
#include "engine/widgets/Widgets.h"
#include "ui/PopUpBase.h"

// Name and password of the account that follows the player to other machines.
class PanelPopupSocialLogin : public PopUpBase {
public:
    // Links the profile that is played with an account. Who is signed in already is asked whether to leave.
    static void Begin();
    HANDLER(OnButton_Login);
    HANDLER(OnButton_Create);

protected:
    WIDGET(UIInput, inputName);
    WIDGET(UIInput, inputPassword);
    WIDGET(UILabel, labelAnswer);

private:
    static void Open(Callback<> signedIn);
    void Enter(bool isNew);
    Callback<> _signedIn;
    bool _isAsked = false;
};
