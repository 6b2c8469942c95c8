#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "hub/AsyncGameManager.h"
#include "hub/AsyncLoginHandler.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "platform/internet/Online.h"
#include "screens/menu/ProposedName.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

// Asks for a user name, for a new account or to replace the old name.
class PanelPopupLogin : public PopUpBase {
public:
    void ShowTexts(const PopupTexts& texts) override;

private:
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelWhy);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, labelLimit);
    WIDGET(UILabel, labelCreate);
    WIDGET(UIInput, inputName);
    WIDGET(UIButton, buttonCreate);
    WIDGET(SceneObject, buttonSocial);
    WIDGET(UILabel, labelSocial);
    HANDLER(ShowLoginMessage);  // says what is wrong with the name while it is typed
    HANDLER(OnButton_Create);
    HANDLER(OnButton_Social);  // signs in with an account, or takes over its name

    static const AsyncSetting& loginSetting() { return AsyncGameManager::Instance->loginsettings.loginsetting; }
    bool CreateLogin(const std::string& name);
    void SetValidated(bool valid);
    void Refuse(const std::string& why);  // says why the name is refused; the popup stays open
    void RefuseWord();  // for a name with a bad word: closes the popup, says why, and opens the home page

    static constexpr Color Wrong{1, 0.35f, 0.3f, 1};
    bool validated = false;
};

LAYOUT_CLASS(PanelPopupLogin);

void PanelPopupLogin::ShowTexts(const PopupTexts& texts) {
    labelTitle->SetText(texts.title);
    labelWhy->SetKey(AsyncGameManager::IsNoTGuest() ? "k_LOGIN_WHY_CHANGE" : "k_LOGIN_WHY");
    labelCreate->SetKey(AsyncGameManager::IsNoTGuest() ? "k_UPDATE" : "k_CREATE");
    labelInfo->SetText(texts.body.empty() ? Localize("k_USER_CHAR_LEAST_LIMIT", loginSetting().minimumCharacters)
                                          : texts.body);
    labelLimit->SetText(Localize("k_CHARACTER_LIMIT", loginSetting().maximumCharacters));
    inputName->characterLimit = loginSetting().maximumCharacters;
    const bool isNamed = AsyncGameManager::IsNoTGuest();
    // If the user name breaks the rules, the player has to type a new one. Taking over the name of an account wouldn't
    // help, because that only changes the name that others see.
    const bool needsOwn = AsyncGameManager::IsUserWithArbitraryUserName();
    buttonSocial->SetActive(!isNamed || (AsyncSocialLogin::OffersName() && !needsOwn));
    labelSocial->SetText(isNamed ? Localize("k_SOCIAL_NAME_USE", UILabel::Plain(SocialBridge::Account().name))
                                 : Localize("k_SOCIAL_HAVE"));
    SetValidated(false);
    inputName->SetText("", false);
    inputName->SetText(ProposedName());
    inputName->Select(true);
    AsyncLoginHandler::OnNameRefused.Add(this, &PanelPopupLogin::Refuse);
}

void PanelPopupLogin::Refuse(const std::string& why) {
    SetValidated(false);
    if (const std::string next = ProposedName(); !next.empty()) inputName->SetText(next);
    labelInfo->SetText(why);
    inputName->textColor = validated ? Color::White : Wrong;
    inputName->SetText(inputName->Text(), false);
    inputName->Select(true);
}

void PanelPopupLogin::SetValidated(bool valid) {
    validated = valid;
    buttonCreate->SetEnabled(valid);
}

void PanelPopupLogin::ShowLoginMessage() {
    const AsyncSetting& rule = loginSetting();
    std::string name = rule.PatternValidate(inputName->Text());
    SetValidated(rule.IsInCharacterLimit(name));
    labelInfo->SetText(validated                      ? ""
                       : rule.IsExceededMaxChar(name) ? Localize("k_USER_CHAR_MAX_LIMIT", rule.maximumCharacters)
                                                      : Localize("k_USER_CHAR_LEAST_LIMIT", rule.minimumCharacters));
    inputName->textColor = validated ? Color::White : Wrong;
    inputName->SetText(name, false);
}

void PanelPopupLogin::OnButton_Create() {
    if (!validated) {
        ShowLoginMessage();
        return inputName->Select(true);
    }
    if (RegexCheck::HasBadWord(inputName->Text())) return RefuseWord();
    PanelConnectingEvents::ShowWaiting();
    if (!CreateLogin(inputName->Text())) PanelConnectingEvents::OnHideConnectEvent();
}

void PanelPopupLogin::OnButton_Social() {
    ClosePopup(true);
    AsyncSocialLogin& account = AsyncGameManager::Instance->SocialLogin();
    AsyncGameManager::IsNoTGuest() ? account.TakeName()
                                   : account.Begin(AsyncGameManager::Instance->Login().TakeWhenNamed());
}

void PanelPopupLogin::RefuseWord() {
    ClosePopup(true);
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_POP_AUTHENTICATION_HEADER"),
                       .body = Localize("k_POP_ERROR_NAME_IN"),
                       .tellsBackKey = true,
                       .inFront = true},
                      [](const std::string&, PopupButtonClick, PopUpBase* popup) {
                          popup->ClosePopup(true);
                          UIManagerEvents::OnMenuUITransitionEvent(UIManagerEvents::MenuState::HOME);
                      });
}

bool PanelPopupLogin::CreateLogin(const std::string& name) {
    if (!Online()) {
        PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), 3);
        inputName->Select(true);  // keeps the cursor in the field; otherwise pressing Enter again would close the popup
        return false;
    }
    if (!AsyncGameManager::Instance->loginsettings.IsValidUserName(name))
        return Refuse(Localize("k_POP_LOGIN_FAIL_BOT")), false;
    labelInfo->SetText("");
    AsyncGameManager::Instance->Login().CreateLoginCallback(name);
    return true;
}
