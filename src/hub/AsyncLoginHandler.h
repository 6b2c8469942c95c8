#pragma once
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_Types.h"

class QV_Login;
class QV_Player;
class QV_User;
struct OBException;

// Decides who the player is: the login saved on this device, a profile that the service knows of this device, or a
// profile of this machine only, until the player wants an account.
class AsyncLoginHandler : public engine::Tracked {
public:
    explicit AsyncLoginHandler(AsyncLoginSettings settings);
    ~AsyncLoginHandler() { ExpireMark(); }

    void OnAsyncSuccess();              // the service is there: the decision begins
    void Login(Ptr<QV_Login> profile);  // one that was offered
    void CreateLogin(const std::string& userName, bool guest, bool skipAutoLogin);
    // With this name as far as it can be one, else with that which the player chooses.
    void CreateNamed(const std::string& wanted, Callback<> whenNamed);
    void CreateLoginCallback(const std::string& userName);  // from the login popup: a new account, or a new name
    void ShowLoginPopUp(Callback<> whenNamed, bool hideFacebookButton);
    void ShowLoginPopUp(bool hideFacebookButton);                         // once more, for the last caller
    Callback<> TakeWhenNamed() { return std::exchange(whenNamed_, {}); }  // by who gets him one in another way
    bool VerifyUser(const QV_Login& profile) const;                       // belongs to this player

    static List<QV_Login> ValidLoginDetails;                        // this device's, found by the last search
    static inline Event<const std::string& /*why*/> OnNameRefused;  // while the player is asked for one

    // The service doesn't know the saved login any more, nor the name that the save holds.
    static inline Event<const std::string& /*login*/, const std::string& /*in the save*/> OnProfileGone;

private:
    void OnProfilesFound(const List<QV_User>& users);
    void SignIn(const std::string& userName, QV_Login_Type type);
    void OnLoggedIn(Ptr<QV_Player> player);
    void OnLoginFailed(const OBException& error);
    void AskWithoutKey();
    bool LooksForOtherName(const OBException& error);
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
