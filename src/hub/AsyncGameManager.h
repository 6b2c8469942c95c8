#pragma once
#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "online/frontend/PlayerNames.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_Types.h"
#include "ui/PopupManager.h"

class AsyncAllianceNotices;
class AsyncChatNotices;
class AsyncFriendNotices;
class AsyncLoginHandler;
class AsyncMatchMaking;
class AsyncProfileScores;
class AsyncSaveData;
class AsyncSocialLogin;
class AsyncUserInventory;
class QV_Login;
struct OBException;

// Connects the game with the online service, and starts the game again when the player changes the profile.
class AsyncGameManager : public Component, public PlayerNames {
public:
    AsyncGameManager();
    ~AsyncGameManager() override;

    static Ref<AsyncGameManager> Instance;
    AsyncLoginSettings loginsettings;
    AsyncClanCreatsettings clancreateSettings;
    int networkCheckIntervals = 5;  // seconds

    static std::string User(const QV_Login& login);
    // True if the player has an account. Otherwise opens the login popup if a login is possible, and calls `whenNamed`
    // once the player has an account.
    bool IsLoginCreated(Callback<> whenNamed = {});
    static bool CheckNetworkAvailable();  // shows a message if there is no connection

    void ShowLoginPopUp(bool hideFacebookButton);
    // Starts the game again with this profile, inside the same process. With an empty name, the local data are deleted
    // and a new game begins.
    void RestartGame(const std::string& userName);
    void OnLoggedIn();
    // Whether the player may continue with the local save although the login has failed.
    static bool CanPlayHere();
    void PlayHere();
    void AskToSignIn();
    bool PlaysHere() const { return playsHere_; }

    void OpenLoginPopup(bool isUpdate);
    bool IsAskingForName() const { return bool(loginPopup_); }
    void ShowMessage(const std::string& title, const std::string& text, const std::string& tag = "Ok");
    void Offer(Ptr<QV_Login> profile);              // `profile` belongs to this device or login
    void SyncSocialAccount(Ptr<QV_Login> profile);  // `profile` is linked with the social account

    AsyncLoginHandler& Login() const { return *loginHandler_; }
    AsyncSocialLogin& SocialLogin() const { return *socialLogin_; }
    AsyncProfileScores& ProfileScores() const { return *profileScores_; }

    void Created() override;
    void Start() override;
    void Destroyed() override;

private:
    Routine StartService();
    static void RememberLogin();
    void OnServiceStarted(const OBException* error);
    Routine JoinChat();
    Routine LeaveFor(std::string userName);
    Routine SignOut();
    Routine SendWhatIsDone();
    void Relaunch(const std::string& userName);
    void ConfigureSettings();
    void ListenToRequests();
    Routine OfferProfile();
    Routine ReplaceLostAccount();
    void AskWhetherNew();
    void OnPopupButtonPressed(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void ContinueWithOffered();

    std::unique_ptr<AsyncLoginHandler> loginHandler_;
    std::unique_ptr<AsyncSocialLogin> socialLogin_;
    std::unique_ptr<AsyncMatchMaking> matchMaking_;
    std::unique_ptr<AsyncSaveData> saveData_;
    std::unique_ptr<AsyncProfileScores> profileScores_;
    std::unique_ptr<AsyncUserInventory> userInventory_;
    std::unique_ptr<AsyncChatNotices> chatNotices_;
    std::unique_ptr<AsyncAllianceNotices> allianceNotices_;
    std::unique_ptr<AsyncFriendNotices> friendNotices_;
    bool playsHere_ = false;
    Ptr<QV_Login> offered_;
    Ref<PopUpBase> loginPopup_;
};
