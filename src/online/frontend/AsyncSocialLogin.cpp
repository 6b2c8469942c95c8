#include "online/frontend/AsyncSocialLogin.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/PerRun.h"
#include "engine/base/Files.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/widgets/UILabel.h"
#include "online/backend/Ask.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/PlayerNames.h"
#include "online/frontend/RegexCheck.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/SearchCalls.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/internet/Online.h"
#include "ui/PopupManager.h"

using S = QV_AsyncMultiplayer;

static void Say(const char* key) {
    PopupManager::TellNow(Localize("k_SOCIAL_TITLE"), Localize(key, UILabel::Plain(SocialBridge::Account().name)));
}

bool AsyncSocialLogin::IsLinked() {
    return S::IsInitialized() && SocialBridge::IsSignedIn() && S::Player()->FB_ID == SocialBridge::Account().id;
}

static TextMap DetailsOf(const SocialAccount& account) {
    TextMap details{{"firstName", account.name}};
    if (!account.email.empty()) details["FB_Email"] = details["email"] = account.email;
    if (!account.picture_url.empty()) details["FB_PicUrl"] = account.picture_url;
    return details;
}
// Updates the player's profile if the name, email or picture of the social account has changed.
static void FollowAccount() {
    TextMap changes;
    for (auto& [name, value] : ProfileNames(DetailsOf(SocialBridge::Account())))
        if (profile::Text(S::Player()->attributes, name) != value) changes[name] = value;
    if (!changes.empty()) AskService(UpdateProfile::Own(changes));
}
void AsyncSocialLogin::OnLoggedIn() {
    if (IsLinked()) SocialBridge::Use(), FollowAccount();
    SignOthersOut();
}
// Leaves an account whose password was typed here, but which the player doesn't use. The player's own account stays,
// even if its token has expired, because this machine would lose the profile with it.
static void LeaveUnused() {
    const bool isOwn = S::IsInitialized() && S::Player()->FB_ID == SocialBridge::Account().id;
    if (!isOwn) SocialBridge::Leave();
}
void AsyncSocialLogin::SignOthersOut() {
    static PerRun<bool> isDone;
    if (isDone) return;
    isDone = true;
    LeaveUnused();
    for (const std::string& folder : Seats::Folders())
        if (folder != Seats::Folder() && folder != Files::DataFolder()) SocialBridge::LeaveIn(folder);
}

static constexpr const char* BeforeCalled = "ProfileBeforeCalled";
engine::Json AsyncSocialLogin::SettingsOf(const std::string& userName) {
    return engine::Json::Object({{"QV_AM_userName", userName},
                                 {"QV_AM_loginType", int(QV_Login_Type::UserName)},
                                 {"QV_FB_ID", engine::PrintJson(SocialBridge::Account())},
                                 {BeforeCalled, PlayerNames::GetUserName()}});
}
std::string AsyncSocialLogin::NameBefore() {
    return Seats::IsVisitor() ? Settings::GetText(BeforeCalled, Localize("k_POP_LOGIN_GUEST")) : "";
}

void AsyncSocialLogin::SignOut() {
    if (Seats::IsVisitor()) return profiles_.leave();
    AskService(SocialBridge::Leaving(SocialBridge::Account(), false),
               {this, [](auto& left) {
                    if (left.IsLost()) return Say("k_SOCIAL_FAILED");
                    SocialBridge::Logout();
                    AsyncMessageManager::LinkingSocialAccount(false);
                }});
}

void AsyncSocialLogin::Begin(Callback<> whenLinked) {
    // A visitor can always leave, so that the machine's owner can come back.
    if (Seats::IsVisitor()) return AskWhetherToLeave();
    if (profiles_.asksToSignIn()) return;
    whenLinked_ = whenLinked;
    if (IsLinked()) return AskWhetherToLeave();
    if (SocialBridge::IsTyped()) return FindProfile();
    LeaveUnused();
    AskForPassword();
}

void AsyncSocialLogin::AskForPassword() {
    PopupManager::Ask("PanelPopupSocialLogin", "Social", {.inFront = true},
                      {this, [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                           if (button != PopupButtonClick::CenterButtonClick) return;
                           PopupManager::Close(popup);
                           FindProfile();
                       }});
}

static bool HasLostAccount() {
    return Seats::IsVisitor() && Online() && (S::IsInitialized() ? S::Player()->FB_ID.empty() : !S::IsLoginCreated());
}
void AsyncSocialLogin::ReplaceLostAccount() {
    if (!HasLostAccount()) return;
    auto answer = [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PopupManager::Close(popup);
        if (button == PopupButtonClick::RightButtonClick) AskForPassword();
        if (button == PopupButtonClick::LeftButtonClick) SignOut();
    };
    PopupManager::Ask("PanelPopupYesNo", "Social",
                      {.title = Localize("k_SOCIAL_TITLE"),
                       .body = Localize("k_SOCIAL_LOST"),
                       .left = Localize("k_SOCIAL_OUT"),
                       .right = Localize("k_SOCIAL_CREATE"),
                       .closeButton = true,
                       .enterSaysYes = true,  // Enter must not sign the player out
                       .inFront = true},
                      {this, answer});
}

void AsyncSocialLogin::AskWhetherToLeave() {
    if (HasLostAccount()) return ReplaceLostAccount();
    std::string before = NameBefore(), account = SocialBridge::Account().name;
    if (account.empty()) account = PlayerNames::GetUserName();
    PopupManager::Ask("PanelPopupYesNo", "Social",
                      {.title = Localize("k_SOCIAL_LEAVE_TITLE"),
                       .body = Localize(before.empty() ? "k_SOCIAL_LEAVE" : "k_SOCIAL_LEAVE_TO",
                                        UILabel::Plain(account), UILabel::Plain(before)),
                       .closeButton = true,
                       .isDangerous = true,
                       .inFront = true},
                      OnYes({this, &AsyncSocialLogin::SignOut}));
}

void AsyncSocialLogin::FindProfile() {
    AskService(SearchProfiles::Where({{"fbid", SocialBridge::Account().id}}),
               {this, [this](auto& found) { found ? OnFound(found->profiles) : Say("k_SOCIAL_FAILED"); }});
}
void AsyncSocialLogin::OnFound(List<QV_User> profiles) {
    std::erase_if(profiles, [](auto& profile) { return profile->bDeleted; });
    if (profiles.empty())
        return SocialBridge::Use({this, [this](bool isUsed) { isUsed ? Link() : Say("k_SOCIAL_FAILED"); }});
    auto isOwn = [](auto& profile) { return S::IsInitialized() && profile->IsMatched(S::userName); };
    if (std::ranges::any_of(profiles, isOwn)) {
        SocialBridge::Use(), FollowAccount();
        AskService(GetProfile::Own());
        AsyncMessageManager::LinkingSocialAccount(true);
        return Say("k_SOCIAL_LINKED");
    }
    auto other = Make<QV_Login>();
    other->CopyFrom(*profiles[0]);
    profiles_.offer(other);
}

// The social account has no profile yet. Asks whether to begin a new one or to take over the present progress, which
// belongs to another account, perhaps to somebody else who plays on this machine.
static void AskWhoseProgress(Callback<> begin, Callback<> takeOver) {
    auto answer = [=](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        PopupManager::Close(popup);
        if (button == PopupButtonClick::LeftButtonClick) begin();
        else if (button == PopupButtonClick::RightButtonClick) takeOver();
        else SocialBridge::Leave();
    };
    PopupManager::Ask("PanelPopupYesNo", "Social",
                      {.title = Localize("k_SOCIAL_TITLE"),
                       .body = Localize("k_SOCIAL_WHOSE", UILabel::Plain(S::Player()->firstName),
                                        UILabel::Plain(SocialBridge::Account().name)),
                       .left = Localize("k_SOCIAL_OWN"),
                       .right = Localize("k_SOCIAL_TAKE_OVER"),
                       .closeButton = true,
                       .isDangerous = true,
                       .inFront = true},
                      answer);
}

// The account's name without the characters that user names can't have. If that is no valid user name, a generated one.
static std::string UserNameFor(const std::string& accountName) {
    const AsyncLoginSettings rule;
    const std::string name = rule.loginsetting.PatternValidate(accountName);
    return rule.IsValidUserName(name) ? name : S::GetUniqueID();
}

static CreateProfile NewProfileOf(const std::string& userName, const TextMap& details) {
    CreateProfile call{{"username", userName}, ProfileNames(details)};
    FillIdentity(call.attributes);
    return call;
}

// Links the profile with the account. A guest's profile also shows the account's name from now on.
void AsyncSocialLogin::Link() {
    if (IsLinked()) return;  // the player may have pressed the button twice
    SocialAccount account = SocialBridge::Account();
    if (!S::IsInitialized()) return profiles_.create(account.name, {this, &AsyncSocialLogin::Link});
    const QV_Player& player = *S::Player();
    TextMap details = DetailsOf(account);
    details["FB_ID"] = account.id;
    auto begin = [this, name = UserNameFor(account.name), details] {
        auto open = [this](auto& made) {
            if (made) return FindProfile();
            Say("k_SOCIAL_FAILED");
            SocialBridge::Leave();
        };
        AskService(NewProfileOf(name, details), {this, [this, details, open](auto& made) {
                                                     if (!made.IsRefused()) return open(made);
                                                     // The name is taken, so the profile gets a generated one.
                                                     AskService(NewProfileOf(S::GetUniqueID(), details), {this, open});
                                                 }});
    };
    if (player.bIsGuest) details["roles"] = profile::WithoutGuest(player.roles);
    if (player.bIsGuest) details["display_name"] = "FirstName", details["name"] = account.name;
    auto link = [this, details] {
        AskService(UpdateProfile::Own(details),
                   {this, [this](auto& linked) { linked ? OnLinked() : Say("k_SOCIAL_FAILED"); }});
    };
    if (player.IsFBLinked() && player.FB_ID != account.id) AskWhoseProgress({this, begin}, {this, link});
    else link();
}

void AsyncSocialLogin::OnLinked() {
    if (OffersName()) AskForShownName();
    else AsyncMessageManager::AsyncUserNameEvent(PlayerNames::GetUserName());
    Say("k_SOCIAL_DONE");  // shown in front of the question about the name
    AsyncMessageManager::LinkingSocialAccount(true);
    std::exchange(whenLinked_, {})();
}

void AsyncSocialLogin::AskForShownName() {
    std::string name = SocialBridge::Account().name;
    PopupManager::Ask("PanelPopupYesNo", "Social",
                      {.title = Localize("k_SOCIAL_NAME_TITLE"),
                       .body = Localize("k_SOCIAL_NAME_INFO", UILabel::Plain(name)),
                       .left = UILabel::Plain(S::Player()->name),
                       .right = UILabel::Plain(name),
                       .closeButton = true,
                       .inFront = true},
                      OnYes({this, &AsyncSocialLogin::TakeName}));
}

bool AsyncSocialLogin::OffersName() {
    const std::string name = SocialBridge::Account().name;
    return IsLinked() && S::Player()->name != name && !RegexCheck::HasBadWord(name);
}
void AsyncSocialLogin::TakeName() {
    std::string name = SocialBridge::Account().name;
    AskService(UpdateProfile::Own({{"display_name", "FirstName"}, {"name", name}}),
               {this, [name](auto& shown) {
                    if (shown) AsyncMessageManager::AsyncUserNameEvent(name);
                    else if (shown.IsRefused()) Say("k_SOCIAL_TAKEN");
                }});
}
