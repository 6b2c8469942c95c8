#include "screens/settings/PanelPopupSocialLogin.h"

#include "engine/widgets/Layout.h"
#include "integrations/SocialBridge.h"

LAYOUT_CLASS(PanelPopupSocialLogin);

void PanelPopupSocialLogin::ShowTexts(const PopupTexts&) {
    labelAnswer->SetText("");
    inputPassword->password = true;
    inputName->Select(true);
}

void PanelPopupSocialLogin::OnButton_Login() { Enter(false); }
void PanelPopupSocialLogin::OnButton_Create() { Enter(true); }

void PanelPopupSocialLogin::Enter(bool isNew) {
    constexpr std::size_t ShortestName = 3, ShortestPassword = 6;
    if (_isAsked) return;
    if (inputName->Text().size() < ShortestName || inputPassword->Text().size() < ShortestPassword)
        return labelAnswer->SetKey("k_SOCIAL_SHORT");
    _isAsked = true;
    labelAnswer->SetKey("k_CONNECT_FETCH");
    SocialBridge::Login(inputName->Text(), inputPassword->Text(), isNew,
                        {this, [this](SocialBridge::Outcome outcome) {
                             using enum SocialBridge::Outcome;
                             _isAsked = false;
                             if (outcome == SignedIn) return OnButton_Center();
                             labelAnswer->SetKey(outcome == NameTaken       ? "k_SOCIAL_TAKEN"
                                                 : outcome == WrongPassword ? "k_SOCIAL_WRONG"
                                                                            : "k_SOCIAL_FAILED");
                         }});
}
