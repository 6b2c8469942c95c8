#include "alliance/AllianceManager.h"
#include "config/Localization.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UILabel.h"
#include "hub/AsyncGameManager.h"
#include "hub/AsyncLoginHandler.h"
#include "hub/GameManager.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/QV_Login.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuLockedEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

using S = QV_AsyncMultiplayer;

constexpr const char *Choice = "YESNO_ProfileSelect", *NewConfirm = "YESNO_CreateNewConfirm",
                     *OtherProfile = "YESNO_SyncFacebook", *NameTaken = "profileExists";

void AsyncGameManager::ListenToRequests() {
    // For buttons that need an account: they continue at once if the player already has one, and otherwise after the
    // login popup.
    PanelMenuLockedEvents::OnAttemptLoginEvent.Add(this, [this](Callback<bool> answer) {
        if (IsLoginCreated([answer] { answer(true); })) answer(true);
    });
}

// Opens the popup in which the player types a name. `isUpdate`: the player already has a name, and chooses another one.
void AsyncGameManager::OpenLoginPopup(bool isUpdate) {
    PopupTexts texts{.title = Localize(isUpdate ? "k_POP_USERNAME_UPDATE_TITLE" : "k_POP_LOGIN_TITLE"),
                     .inFront = true};
    if (isUpdate) texts.body = Localize("k_POP_USERNAME_UPDATE_INFO", loginsettings.loginsetting.minimumCharacters);
    PopupManager::Close(loginPopup_.Get());
    loginPopup_ = PopupManager::Ask("PanelPopupLogin", "PanelPopupLogin", texts);
}

void AsyncGameManager::ShowMessage(const std::string& title, const std::string& text, const std::string& tag) {
    PopupManager::Close(loginPopup_.Get());
    PopupManager::Ask("PanelPopupOk", tag, {.title = title, .body = text, .inFront = true},
                      {this, &AsyncGameManager::OnPopupButtonPressed});
}

void AsyncGameManager::Offer(Ptr<QV_Login> profile) {
    offered_ = profile;
    RestartRoutine("offer", OfferProfile());
}
void AsyncGameManager::SyncSocialAccount(Ptr<QV_Login> profile) {
    if (!loginsettings.IsSyncSocialProfile) {
        ShowMessage(Localize("k_SOCIAL_TITLE"),
                    Localize("k_SOCIAL_USED", UILabel::Plain(SocialBridge::Account().name)));
        return SocialBridge::Leave();
    }
    offered_ = profile;
    PopupManager::Ask("PanelPopupProfileSelect", OtherProfile,
                      {.body = Localize("k_POP_PROFILE_EXISTS_L", UILabel::Plain(User(*profile))),
                       .left = profile->userName,
                       .tellsBackKey = true,
                       .inFront = true},
                      {this, &AsyncGameManager::OnPopupButtonPressed});
}

// The player must have accepted the terms before choosing between the offered profile and a new one.
Routine AsyncGameManager::OfferProfile() {
    auto accepted = [] { return Settings::GetInt("EulaAccepted") != 0; };
    co_await engine::Until(accepted);
    bool guest = offered_->IsGuest && offered_->FB_ID.empty();
    PopupTexts texts;
    texts.title = Localize(guest ? "k_POP_PROFILE_HEADER_GUEST" : "k_POP_PROFILE_HEADER");
    texts.body = guest ? Localize("k_POP_PROF_EXISTS_MSG_GUEST")
                       : Localize("k_POP_PROF_EXISTS_MSG", "[FF0000FF]" + UILabel::Plain(User(*offered_)) + "[-]");
    texts.left = Localize(guest ? "k_BUTTON_RESTART" : "k_NEW");
    texts.right = Localize("k_BUTTON_CONTINUE");
    texts.blockBackKey = texts.isDangerous = true;
    PopupManager::Ask("PanelPopupYesNo", Choice, texts, {this, &AsyncGameManager::OnPopupButtonPressed});
}

void AsyncGameManager::AskToSignIn() {
    PopupManager::Ask("PanelPopupYesNo", "SignIn",
                      {.title = Localize("k_POP_LOGIN_TITLE"), .body = Localize("k_POP_SIGN_IN_AGAIN")},
                      OnYes([] { Instance->RestartGame(S::userName); }));
}

void AsyncGameManager::AskWhetherNew() {
    PopupManager::Ask("PanelPopupYesNo", NewConfirm,
                      {.title = Localize("k_POP_PROFILE_LABEL"),
                       .body = Localize("k_POP_PROFILE_CREATE_NEW"),
                       .tellsBackKey = true,
                       .isDangerous = true},
                      {this, &AsyncGameManager::OnPopupButtonPressed});
}

void AsyncGameManager::ContinueWithOffered() {
    if (!offered_) return loginHandler_->ShowLoginPopUp(false);
    UIManagerEvents::OnShowLoadingEvent(true);
    loginHandler_->Login(offered_);
}

void AsyncGameManager::OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup) {
    bool left = button == PopupButtonClick::LeftButtonClick, right = button == PopupButtonClick::RightButtonClick;
    const bool goesBack = tag == NewConfirm && !right;
    const bool asksService =
        tag == Choice || tag == NameTaken || (tag == NewConfirm && right) || (tag == OtherProfile && left);
    if (asksService && !CheckNetworkAvailable())
        return PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), 3);
    PopupManager::Close(popup);
    if (tag == Choice) left ? AskWhetherNew() : ContinueWithOffered();
    // The new game begins on this machine only; it becomes an account when the player chooses a name.
    else if (tag == NewConfirm && right) {
        GameManager::Instance->m_waitingForProfileSelectionPopup = false;
        GameManager::IsLocalProfile = true;
        GameManager::Instance->InitializationComplete();
    } else if (goesBack) RestartRoutine("offer", OfferProfile());
    else if (tag == OtherProfile && left && offered_) {
        SocialBridge::Use({this, [this](bool isUsed) {
                               if (!isUsed) return ShowMessage(Localize("k_SOCIAL_TITLE"), Localize("k_SOCIAL_FAILED"));
                               AllianceManager::GoOnHereAfterStart();
                               RestartGame(offered_->userName);
                           }});
    } else if (tag == OtherProfile) SocialBridge::Leave();
    else if (tag == NameTaken && button == PopupButtonClick::CenterButtonClick)
        loginHandler_->ShowLoginPopUp(IsNoTGuest());
}
