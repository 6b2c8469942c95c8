#pragma once
#include <string>

#include "engine/base/Event.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_Types.h"

class QV_Login;
class QV_Player;
class QV_User;
struct OBException;

// Decides who the player is: the login that was saved on this device, a profile that the service knows for this device,
// or a local profile without an account.
class AsyncLoginHandler : public engine::Tracked {
public:
    explicit AsyncLoginHandler(AsyncLoginSettings settings);
    ~AsyncLoginHandler() { ExpireMark(); }

    void OnAsyncSuccess();              // decides who the player is, once the service is available
    void Login(Ptr<QV_Login> profile);  // continues with a profile that was offered
    void CreateLogin(const std::string& userName, bool guest, bool skipAutoLogin);
    // Creates an account with this name. If the name isn't allowed, the player chooses another one.
    void CreateNamed(const std::string& wanted, Callback<> whenNamed);
    // For the login popup: creates an account or changes the name.
    void CreateLoginCallback(const std::string& userName);
    void ShowLoginPopUp(Callback<> whenNamed, bool hideFacebookButton);
    // Opens the popup again, and keeps the callback that waits for the player's name.
    void ShowLoginPopUp(bool hideFacebookButton);
    // Returns the callback that waits for the player's name, for code that names the player in another way.
    Callback<> TakeWhenNamed() { return std::exchange(whenNamed_, {}); }
    // Whether the profile has the name of the present login, or belongs to this device.
    bool VerifyUser(const QV_Login& profile) const;

    // The player has used a service together with friends before, but plays alone now.
    static bool HasFriendsElsewhere();

    static List<QV_Login> ValidLoginDetails;  // profiles of this device or login that the last search has found
    // The name that the player has typed into the login popup is taken.
    static inline Event<const std::string& /*why*/> OnNameRefused;

    // The service knows neither the saved login nor the name in the save.
    static inline Event<const std::string& /*saved login*/, const std::string& /*name in the save*/> OnProfileGone;

private:
    void OnProfilesFound(const List<QV_User>& users);
    void SignIn(const std::string& userName, QV_Login_Type type);
    void OnLoggedIn(Ptr<QV_Player> player);
    void OnLoginFailed(const OBException& error);
    bool LooksForOtherName(const OBException& error);
    void OnKeyRefused();
    void AskWithoutKey();
    void LeaveWithoutKey();
    void OnCreated(Ptr<QV_Player> player);
    void OnCreateFailed(const OBException& error);
    void FinishAccount(const std::string& userName);
    void ReplaceAccount(const std::string& userName);
    void OnBecameAccount(const QV_Player& player);
    void Rename(const std::string& userName);
    void OnRenamed(bool isCorrection);
    void OnRenameFailed(const OBException& error);
    void StartOnLocalProfile();
    void ReportFailedStart(const OBException& error);
    void SayTaken();
    void SayFailed(const OBException& error);
    void Say(const std::string& message);

    AsyncLoginSettings settings_;
    std::string userName_;
    bool triedLocalName_ = false, triedOtherName_ = false, hasOtherName_ = false;
    Callback<> whenNamed_;
};
