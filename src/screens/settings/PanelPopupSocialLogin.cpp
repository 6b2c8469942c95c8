#include "screens/settings/PanelPopupSocialLogin.h"

#include <algorithm>

#include "config/Localization.h"
#include "engine/widgets/Layout.h"
#include "integrations/SocialBridge.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/SearchCalls.h"
#include "online/service/Ask.h"
#include "online/service/QV_SignedIn.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupSocialLogin);

void PanelPopupSocialLogin::Open(Callback<> signedIn) {
    if (!PopupManager::Instance) return;
    UISounds::Play("Popup");
    auto* popup = PopupManager::Instance->ActivatePopUp<PanelPopupSocialLogin>("PanelPopupSocialLogin", "", {});
    if (!popup) return;
    popup->_signedIn = std::move(signedIn);
    popup->labelAnswer->SetText("");
    popup->inputPassword->password = true;
    popup->inputName->Select(true);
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
                             if (outcome != SignedIn)
                                 return labelAnswer->SetKey(outcome == NameTaken       ? "k_SOCIAL_TAKEN"
                                                            : outcome == WrongPassword ? "k_SOCIAL_WRONG"
                                                                                       : "k_SOCIAL_FAILED");
                             ClosePopup(true);
                             _signedIn();
                         }});
}

// ---- What the account is for ----

static AsyncGameManager& Hub() { return *AsyncGameManager::Instance; }
static void Say(const char* key) {
    AsyncGameManager::Instance->ShowMessage(Localize("k_SOCIAL_TITLE"),
                                            Localize(key, UILabel::Plain(SocialBridge::Account().name)));
}
static bool IsLinked() {
    return QV_SignedIn::IsInitialized() && QV_SignedIn::Player()->FB_ID == SocialBridge::Account().id;
}

static void AskWhetherToLeave() {
    PopupManager::Ask("PanelPopupYesNo", "Social",
                      {.title = Localize("k_SOCIAL_LEAVE_TITLE"),
                       .body = Localize("k_SOCIAL_LEAVE", UILabel::Plain(SocialBridge::Account().name)),
                       .left = Localize("k_BUTTON_NO"),
                       .right = Localize("k_BUTTON_YES")},
                      [](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                          PopupManager::Instance->DeactivatePopup(popup);
                          if (button == PopupButtonClick::RightButtonClick) SocialBridge::Logout();
                      });
}

static void LinkOwnProfile() {
    if (!Hub().IsLoginCreated(&LinkOwnProfile)) return;
    AskService(UpdateProfile::Own({{"FB_ID", SocialBridge::Account().id}}),
               {&Hub(), [](auto& linked) { Say(linked ? "k_SOCIAL_DONE" : "k_SOCIAL_FAILED"); }});
}

// Nobody's, this profile's, or another one's: then the player chooses.
static void OnSocialFound(const List<QV_User>& profiles) {
    if (profiles.empty()) return LinkOwnProfile();
    bool isOwn = std::ranges::any_of(profiles, [](auto& profile) { return profile->IsMatched(QV_SignedIn::userName); });
    if (isOwn && QV_SignedIn::IsInitialized()) return Say("k_SOCIAL_LINKED");
    if (!Hub().loginsettings.IsSyncSocialProfile) {
        Say("k_SOCIAL_USED");
        return SocialBridge::Logout();
    }
    auto other = Make<QV_Login>();
    other->CopyFrom(*profiles[0]);
    Hub().SyncSocialAccount(other);
}

static void LinkSocial() {
    if (IsLinked()) return Say("k_SOCIAL_LINKED");
    AskService(SearchProfiles::Where({{"fbid", SocialBridge::Account().id}}), {&Hub(), [](auto& found) {
                                                                                   if (found)
                                                                                       OnSocialFound(found->profiles);
                                                                                   else Say("k_SOCIAL_FAILED");
                                                                               }});
}

void PanelPopupSocialLogin::Begin() {
    if (SocialBridge::IsSignedIn() && IsLinked()) return AskWhetherToLeave();
    if (SocialBridge::IsSignedIn()) return LinkSocial();
    PanelPopupSocialLogin::Open(&LinkSocial);
}
