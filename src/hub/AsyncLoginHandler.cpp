#include "hub/AsyncLoginHandler.h"

#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/resources/Seats.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Loop.h"
#include "engine/widgets/UILabel.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/frontend/AsyncMessageManager.h"
#include "online/frontend/AsyncSocialLogin.h"
#include "online/frontend/SocialBridge.h"
#include "online/records/NoticeCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/QV_GameData.h"
#include "online/records/QV_Login.h"
#include "online/records/QV_Player.h"
#include "online/records/SearchCalls.h"
#include "online/service/AsyncErrorHandler.h"
#include "online/service/QV_AsyncInventory.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "platform/manager/ProjectManager.h"
#include "platform/native/DeviceInfoManager.h"
#include "player/AsyncProfileScores.h"
#include "progression/PlayerProfileData.h"
#include "save/PlayerSaveData.h"
#include "save/SyncInfo.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

using S = QV_AsyncMultiplayer;

List<QV_Login> AsyncLoginHandler::ValidLoginDetails;

AsyncLoginHandler::AsyncLoginHandler(AsyncLoginSettings settings) : settings_(settings) {
    S::OnCreateLoginSuccessEvent.Add(this, &AsyncLoginHandler::OnCreated);
    S::OnLoginSuccessEvent.Add(this, &AsyncLoginHandler::OnLoggedIn);
}

void AsyncLoginHandler::Say(const std::string& message) {
    PanelConnectingEvents::OnHideConnectEvent();
    AsyncGameManager::Instance->ShowMessage(Localize("k_POP_AUTHENTICATION_HEADER"), message);
}

void AsyncLoginHandler::OnAsyncSuccess() {
    if (QV_ServerLayer::WorkOfflineEnabled) return GameManager::Instance->OnInitializationCompleted();
    if (S::IsUserLoggedIn || AsyncGameManager::Instance->PlaysHere()) return;
    if (S::IsLoginCreated()) return SignIn(S::userName, S::loginType);
    // A game without an account continues as it is, even if this device or a social account has had other profiles.
    std::unique_ptr<SyncInfo> saved = PlayerSaveData::Instance->GetLocalSyncInfo();
    if (GameManager::IsLocalProfile || (saved && saved->userName.empty())) return StartOnLocalProfile();
    AskService(SearchProfiles::Where({{"device_id", S::DeviceID()}}), {this, [this](auto& found) {
                                                                           if (found) OnProfilesFound(found->profiles);
                                                                           else ReportFailedStart(found.Error());
                                                                       }});
}
void AsyncLoginHandler::SignIn(const std::string& userName, QV_Login_Type type) {
    userName_ = userName;
    S::Instance->Login(userName, type, {this, &AsyncLoginHandler::OnLoginFailed});
}

// Whether the player already knows about the error, or has signed out.
static bool IsKnown(const OBException& error) {
    return error.err_code == OBException::NoNetwork || error.err_code == OBException::SignedOut ||
           error.err_str == "E_PROFILE_LOCKED" || error.isMaintenance;
}

void AsyncLoginHandler::ReportFailedStart(const OBException& error) {
    if (UIManagerEvents::InitializationComplete || IsKnown(error)) return;
    if (error.err_code != OBException::ServerError) S::TellFailure(error);  // server errors were shown already
    AsyncErrorHandler::OnAsyncNetworkErrorEvent(AsyncErrorHandler::AsyncErrorTypes::serverError,
                                                Localize("k_POP_ERROR_MISC"));
}

void AsyncLoginHandler::StartOnLocalProfile() {
    GameManager::IsLocalProfile = true;
    GameManager::Instance->InitializationComplete();
    AsyncSocialLogin::SignOthersOut();
}

bool AsyncLoginHandler::VerifyUser(const QV_Login& profile) const {
    return (!userName_.empty() && profile.IsMatched(userName_)) ||
           (!profile.deviceID.empty() && profile.deviceID == S::DeviceID());
}

void AsyncLoginHandler::OnProfilesFound(const List<QV_User>& users) {
    if (S::IsLoginCreated()) return;
    ValidLoginDetails.clear();
    for (auto& user : users) {
        auto profile = Make<QV_Login>();
        profile->CopyFrom(*user);
        Log::Debug("Online", "found: {}", engine::PrintJson(*profile));
        if (!user->bDeleted && VerifyUser(*profile)) ValidLoginDetails.push_back(profile);
    }
    // Offers the last of the profiles that belong to this device or login.
    if (!ValidLoginDetails.empty()) {
        GameManager::Instance->m_waitingForProfileSelectionPopup = true;
        return AsyncGameManager::Instance->Offer(ValidLoginDetails.back());
    }
    if (users.empty() && !UIManagerEvents::InitializationComplete) return StartOnLocalProfile();
    ShowLoginPopUp(false);
}

void AsyncLoginHandler::Login(Ptr<QV_Login> profile) { SignIn(profile->userName, QV_Login_Type::UserName); }

void AsyncLoginHandler::ShowLoginPopUp(Callback<> whenNamed, bool hideFacebookButton) {
    whenNamed_ = whenNamed;
    ShowLoginPopUp(hideFacebookButton);
}
void AsyncLoginHandler::ShowLoginPopUp(bool hideFacebookButton) {
    if (AsyncGameManager::Instance->PlaysHere()) return AsyncGameManager::Instance->AskToSignIn();
    if (!GameManager::IsLocalProfile && !S::IsLoginCreated()) return CreateLogin(S::GetUniqueID(), true, false);
    AsyncGameManager::Instance->OpenLoginPopup(hideFacebookButton);
}
void AsyncLoginHandler::CreateLoginCallback(const std::string& userName) {
    if (S::IsLoginCreated() && GameManager::IsLocalProfile) FinishAccount(userName);
    else if (S::IsLoginCreated() && userName == S::userName && userName == S::Player()->name)
        Say(Localize("k_POP_LOGIN_SUCCESS_N", userName));
    else if (S::IsLoginCreated()) Rename(userName);
    else CreateLogin(userName, false, GameManager::IsLocalProfile);
}

void AsyncLoginHandler::CreateNamed(const std::string& wanted, Callback<> whenNamed) {
    whenNamed_ = whenNamed;
    std::string name = settings_.loginsetting.PatternValidate(wanted);
    bool canBeHis = settings_.IsValidUserName(name) && !RegexCheck::HasBadWord(name);
    if (canBeHis && (!S::IsLoginCreated() || GameManager::IsLocalProfile)) CreateLoginCallback(name);
    else ShowLoginPopUp(false);
}

void AsyncLoginHandler::CreateLogin(const std::string& userName, bool guest, bool skipAutoLogin) {
    userName_ = userName;
    int most = guest ? RegexCheck::Length(userName) : settings_.loginsetting.maximumCharacters;
    if (RegexCheck::IsUserNameInValid(userName, settings_.loginsetting.minimumCharacters, most))
        return Say(Localize("k_POP_LOGIN_INVALID"));
    if (RegexCheck::IsBotUserName(userName)) return Say(Localize("k_POP_LOGIN_FAIL_BOT"));
    if (guest && !UIManagerEvents::InitializationComplete && !S::IsInitialized()) return StartOnLocalProfile();
    S::NewProfile profile;
    profile.details = {{"language", DeviceInfoManager::GetLanguage()}};
    profile.gameData = Make<QV_GameData>();
    profile.gameData->userName = userName;
    profile.roles = {"Normal"};
    if (guest) profile.roles.push_back("Guest");
    profile.skipAutoLogin = skipAutoLogin;
    S::Instance->CreateLogin(userName, QV_Login_Type::UserName, profile, {this, &AsyncLoginHandler::OnCreateFailed});
}

void AsyncLoginHandler::OnCreated(Ptr<QV_Player>) {
    if (!GameManager::IsLocalProfile) return;
    PlayerSaveData::Instance->BecomeAccount();
    FinishAccount(S::userName);
}
void AsyncLoginHandler::FinishAccount(const std::string& userName) {
    S::Instance->Login("", S::loginType, {this, [=, this](const OBException& error) {
                                              bool isUnknown = error.err_str == "E_NO_PROFILE" && !S::IsNewProfile;
                                              if (isUnknown) ReplaceAccount(userName);
                                              else SayFailed(error);
                                          }});
}
// The service doesn't know the player's former account. The progress is kept and moves to a new account.
void AsyncLoginHandler::ReplaceAccount(const std::string& userName) {
    S::Instance->Logout();
    PlayerSaveData::Instance->Save(SaveTo::Disk);
    CreateLogin(userName, false, true);
}
void AsyncLoginHandler::SayFailed(const OBException& error) {
    PanelConnectingEvents::OnHideConnectEvent();
    if (IsKnown(error)) return;
    Log::Warn("Online", "no account was made: {}", error.err_str);
    Say(Localize("k_POP_LOGIN_FAIL"));
}
void AsyncLoginHandler::OnBecameAccount(const QV_Player& player) {
    GameManager::Instance->BecomeAccount();
    PanelNotificationEvents::Forget("NoName");
    if (AsyncGameManager::Instance) AsyncGameManager::Instance->ProfileScores().SendSquad();
    QV_AsyncInventory::Instance->LoadUserInventory();
    if (PopupManager::Instance) PopupManager::Instance->AttemptClosePopup();
    PanelConnectingEvents::OnHideConnectEvent();
    S::Instance->AddFloatingMessage(Localize("k_POP_LOGIN_SUCCESS_N", UILabel::Plain(player.name)));
    std::exchange(whenNamed_, {})();
}

void AsyncLoginHandler::OnCreateFailed(const OBException& error) {
    if (!UIManagerEvents::InitializationComplete) return StartOnLocalProfile();
    if (!GameManager::IsLocalProfile) return;
    if (error.err_str == "E_PROFILE_EXISTS") SayTaken();
    else SayFailed(error);
}

// Setting of a player who has used a shared service: "used", or "told" once the player knows that friends are there.
static constexpr const char* SharedService = "SharedService";
bool AsyncLoginHandler::HasFriendsElsewhere() {
    return !ProjectManager::IsServiceShared() && Settings::Has(SharedService);
}

// Whoever plays alone again would think that the friends and the alliance are lost.
static void TellOfFriendsElsewhere() {
    if (ProjectManager::IsServiceShared()) Settings::SetText(SharedService, "used");
    else if (Settings::GetText(SharedService) == "used")
        PanelNotificationEvents::AddReport(Localize("k_SERVICE_ALONE"),
                                           [] { Settings::SetText(SharedService, "told"); });
}

void AsyncLoginHandler::OnLoggedIn(Ptr<QV_Player> player) {
    if (!GameManager::Instance) return;
    GameManager::Instance->m_waitingForProfileSelectionPopup = false;
    triedLocalName_ = triedOtherName_ = false;
    if (std::exchange(hasOtherName_, false)) PlayerSaveData::Instance->BecomeAccount();
    if (AsyncGameManager::Instance) AsyncGameManager::Instance->OnLoggedIn();
    TellOfFriendsElsewhere();
    for (auto& other : ValidLoginDetails)  // separates the other profiles from this device
        if (!S::IsMatched(other->userName, player->userName))
            AskService(UpdateProfile{{"username", other->userName}, {{"device_id", ""}}});
    ValidLoginDetails.clear();
    if (const std::string& token = GameManager::Instance->DeviceToken; !token.empty())
        AskService(RegisterDevice{S::Me(), token});
    PlayerProfileData& profile = *PlayerProfileData::Mine;
    if (player->extras.empty()) profile.Save(false);
    else profile.Load(player->extras);
    if (GameManager::IsLocalProfile && UIManagerEvents::InitializationComplete) OnBecameAccount(*player);
}

// If the service doesn't know the saved login, tries another profile of this device, and then the name in the save. If
// that fails, too, the progress continues in a new account with the same name, or without an account.
void AsyncLoginHandler::OnLoginFailed(const OBException& error) {
    if (UIManagerEvents::InitializationComplete || !GameManager::Instance) return;
    if (LooksForOtherName(error)) return;
    if (error.err_str == "E_NOT_YOURS") return OnKeyRefused();
    if (error.err_str != "E_NO_PROFILE") return ReportFailedStart(error);
    std::unique_ptr<SyncInfo> saved = PlayerSaveData::Instance->GetLocalSyncInfo();
    if (saved && !saved->userName.empty() && saved->userName != userName_ && !std::exchange(triedLocalName_, true))
        return SignIn(saved->userName, QV_Login_Type::UserName);
    Log::Warn("Online", "the service doesn't know the profile {}", userName_);
    OnProfileGone(S::userName, saved ? saved->userName : "");
    bool isHere = saved && S::IsMatched(saved->userName, userName_) && settings_.IsValidUserName(userName_);
    if (isHere && ProjectManager::IsServiceShared()) PanelNotificationEvents::AddReport(Localize("k_SERVICE_OTHER"));
    if (isHere) CreateLogin(userName_, false, false);
    // Continues without an account. If this were an error, the game would never start again.
    else StartOnLocalProfile();
}

// Tries another profile of this device. The player may have two names on two services, because the first name was taken
// on the second service.
bool AsyncLoginHandler::LooksForOtherName(const OBException& error) {
    if (error.err_str != "E_NOT_YOURS" && error.err_str != "E_NO_PROFILE") return false;
    if (std::exchange(triedOtherName_, true)) return false;
    AskService(SearchProfiles::Where({{"device_id", S::DeviceID()}}),
               {this, [this, error](auto& found) {
                    if (found)
                        for (auto& user : found->profiles) {
                            auto profile = Make<QV_Login>();
                            profile->CopyFrom(*user);
                            if (user->bDeleted || profile->deviceID.empty() || profile->deviceID != S::DeviceID())
                                continue;
                            hasOtherName_ = true;
                            return SignIn(profile->userName, QV_Login_Type::UserName);
                        }
                    OnLoginFailed(error);
                }});
    return true;
}

// Asks the player how to go on without the account. A visitor is signed out instead, unless the service has lost the
// account.
void AsyncLoginHandler::OnKeyRefused() {
    if (!Seats::IsVisitor()) return AskWithoutKey();
    AskService(SocialBridge::Leaving(SocialBridge::Account()),
               {this, [this](auto& left) {
                    const bool isLost = left.IsRefused() && left.Error().err_str == "E_NO_ACCOUNT";
                    isLost ? AskWithoutKey() : LeaveWithoutKey();
                }});
}

void AsyncLoginHandler::AskWithoutKey() {
    auto answer = [](const std::string&, PopupButtonClick click, PopUpBase* popup) {
        if (click != PopupButtonClick::RightButtonClick) return engine::Loop::RequestQuit();
        PopupManager::Close(popup);
        S::Instance->Logout();
        Settings::SetText("QV_AM_userName", "");  // the save has no owner any more, so the next account takes it over
        GameManager::Instance->RelaunchGame();
    };
    PopupManager::Ask("PanelPopupYesNo", "KeyLost",
                      {.title = Localize("k_POP_KEY_LOST_TITLE"),
                       .body = Localize("k_POP_KEY_LOST", UILabel::Plain(userName_)),
                       .left = Localize("k_SAVE_LOST_CLOSE"),
                       .right = Localize("k_POP_KEY_LOST_GO_ON"),
                       .blockBackKey = true},
                      PopupCallback(this, answer));
}

// Ends the visit, because the visitor has signed out here, or the visitor's key is lost. The password leads back to the
// visitor's folder.
void AsyncLoginHandler::LeaveWithoutKey() {
    auto leave = [](const std::string&, PopupButtonClick, PopUpBase* popup) {
        PopupManager::Close(popup);
        Seats::GetUp();
        GameManager::Instance->RelaunchGame();
    };
    PopupManager::Ask(
        "PanelPopupOk", "SignedOut",
        {.title = Localize("k_SOCIAL_TITLE"),
         .body = Localize("k_SOCIAL_LEFT", UILabel::Plain(userName_), UILabel::Plain(AsyncSocialLogin::NameBefore())),
         .blockBackKey = true},
        PopupCallback(this, leave));
}

void AsyncLoginHandler::Rename(const std::string& userName) {
    bool isCorrection = AsyncGameManager::IsUserWithArbitraryUserName();
    AskService(UpdateUserName(userName), {this, [=, this](auto& renamed) {
                                              PanelConnectingEvents::OnHideConnectEvent();
                                              if (renamed) OnRenamed(isCorrection);
                                              else OnRenameFailed(renamed.Error());
                                          }});
}
void AsyncLoginHandler::OnRenamed(bool isCorrection) {
    if (isCorrection && PopupManager::Instance) PopupManager::Instance->AttemptClosePopup();
    const std::string& shown = S::Instance->player->name;
    std::string told =
        Localize(isCorrection ? "k_POP_USERNAME_UPDATE_DESC" : "k_POP_LOGIN_SUCCESS_N", UILabel::Plain(shown));
    if (AsyncSocialLogin::IsLinked())  // tells the player which name the social account keeps
        told += "\n" + Localize("k_SOCIAL_STILL", UILabel::Plain(SocialBridge::Account().name));
    Say(told);
    std::exchange(whenNamed_, {})();
    AsyncMessageManager::AsyncUserNameEvent(shown);
}
void AsyncLoginHandler::OnRenameFailed(const OBException& error) {
    bool isTaken =
        error.err_str == "E_NO_PROFILE" || error.err_str == "E_PROFILE_EXISTS" || error.err_str == "USER_EXISTS";
    isTaken ? SayTaken() : SayFailed(error);
}

void AsyncLoginHandler::SayTaken() {
    PanelConnectingEvents::OnHideConnectEvent();
    std::string why = Localize("k_POP_LOGIN_FAIL_N");
    if (AsyncGameManager::Instance->IsAskingForName()) return OnNameRefused(why);
    AsyncGameManager::Instance->ShowMessage(Localize("k_POP_AUTHENTICATION_HEADER"), why, "profileExists");
}
