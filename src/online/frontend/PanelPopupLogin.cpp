#include "online/frontend/PanelPopupLogin.h"

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupLogin);

void PanelPopupLogin::ShowPopup(const std::string& title, Callback<const std::string&> named,
                                const AsyncSetting& rule) {
    UISounds::Play("Popup");
    labelTitle->SetText(title);
    labelInfo->SetText(Localize("k_POP_LOGIN_ENTER"));
    inputName->characterLimit = rule.maximumCharacters;
    inputName->Select(true);
    named_ = named, rule_ = rule;
}

void PanelPopupLogin::OnButton_Submit() {
    std::string name = rule_.PatternValidate(inputName->Text());
    inputName->SetText(name, false);
    if (rule_.IsLessthanMinChar(name))
        return labelInfo->SetText(Localize("k_USER_CHAR_LEAST_LIMIT", rule_.minimumCharacters));
    if (rule_.IsExceededMaxChar(name))
        return labelInfo->SetText(Localize("k_USER_CHAR_MAX_LIMIT", rule_.maximumCharacters));
    if (RegexCheck::IsBotUserName(name)) return labelInfo->SetText(Localize("k_POP_LOGIN_FAIL_BOT"));
    auto named = named_;
    ClosePopup(true);
    named(name);
}
