#include "online/frontend/SocialBridge.h"
#include "ui/PopUpBase.h"

// Asks for name and password of an account that can be used on other machines.
class PanelPopupSocialLogin : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;
    HANDLER(OnButton_Login) { Enter(false); }
    HANDLER(OnButton_Create) { Enter(true); }
    HANDLER(OnInputChanged) {
        if (!_isAsked) labelAnswer->SetText("");
    }

private:
    WIDGET(UIInput, inputName);
    WIDGET(UIInput, inputPassword);
    WIDGET(UILabel, labelAnswer);

    void Enter(bool isNew);
    void Refuse(const char* why);
    bool _isAsked = false;
};

LAYOUT_CLASS(PanelPopupSocialLogin);

void PanelPopupSocialLogin::ShowTexts(const PopupTexts&) {
    labelAnswer->SetText("");
    inputPassword->password = true;
    inputName->Select(true);
}

// Shows the reason, and keeps the cursor in the field. Otherwise pressing Enter again would close the popup.
void PanelPopupSocialLogin::Refuse(const char* why) {
    labelAnswer->SetKey(why);
    inputPassword->Select(true);
}

void PanelPopupSocialLogin::Enter(bool isNew) {
    constexpr std::size_t ShortestName = 3, ShortestPassword = 6;
    if (_isAsked) return;
    if (inputName->Text().size() < ShortestName || inputPassword->Text().size() < ShortestPassword)
        return Refuse("k_SOCIAL_SHORT");
    _isAsked = true;
    labelAnswer->SetKey("k_CONNECT_FETCH");
    SocialBridge::Login(inputName->Text(), inputPassword->Text(), isNew,
                        {this, [this](SocialBridge::Outcome outcome) {
                             using enum SocialBridge::Outcome;
                             _isAsked = false;
                             if (outcome == SignedIn) return OnButton_Center();
                             Refuse(outcome == NameTaken       ? "k_SOCIAL_TAKEN"
                                    : outcome == WrongPassword ? "k_SOCIAL_WRONG"
                                    : outcome == TooManyTries  ? "k_SOCIAL_LOCKED"
                                                               : "k_SOCIAL_FAILED");
                         }});
}
