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
class QV_User;
struct OBException;

// Brings the online layer up with the game: writes its settings, starts the service and the login, opens the popups
// that they ask for, and starts the game anew when the player changes the profile.
class AsyncGameManager : public Component, public PlayerNames {
public:
    AsyncGameManager();
    ~AsyncGameManager() override;

    static Ref<AsyncGameManager> Instance;
    AsyncLoginSettings loginsettings;
    AsyncClanCreatsettings clancreateSettings;
    int networkCheckIntervals = 5;  // seconds

    // --- who plays
    static std::string User(const QV_Login& login);
    // Whether there is an account; else the login popup opens, and `whenNamed` is called once there is a name.
    bool IsLoginCreated(Callback<> whenNamed = {});
    static bool CheckNetworkAvailable();  // says so when it is not

    void ShowLoginPopUp(bool hideFacebookButton);
    // Starts the game anew inside the program, with another profile; with none, as on the first day. Nothing of this
    // device is deleted before the other profile is there.
    void RestartGame(const std::string& userName);
    void OnLoggedIn();
    // Who can't be signed in now may play with his own save of this machine.
    static bool CanPlayHere();
    void PlayHere();
    void AskToSignIn();  // who does so
    bool PlaysHere() const { return playsHere_; }

    // --- for the login
    void OpenLoginPopup(bool isUpdate);
    bool IsAskingForName() const { return bool(loginPopup_); }
    void ShowMessage(const std::string& title, const std::string& text, const std::string& tag = "Ok");
    void Offer(Ptr<QV_Login> profile);              // one that this device has had
    void SyncSocialAccount(Ptr<QV_Login> profile);  // one that a social account belongs to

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
    Routine JoinChat();  // as soon as the player may
    Routine LeaveFor(std::string userName);
    Routine SignOut();
    Routine SendWhatIsDone();
    void Relaunch(const std::string& userName);
    void ConfigureSettings();
    void ListenToRequests();
    Routine OfferProfile();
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
