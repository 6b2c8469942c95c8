#pragma once
#include <functional>
#include <string>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "online/records/QV_Types.h"

class QV_Login;
class QV_User;
namespace engine {
class Json;
}

// The player's social account, which he has beside his profile. With its name and password, he finds the profile again
// on any machine. The account may be linked to no profile yet, to the present one, or to another. In the last case the
// player chooses between the two profiles.
class AsyncSocialLogin : public engine::Tracked, public OneARun<AsyncSocialLogin> {
public:
    // How to create a profile, to offer another profile, and to return the machine to its owner. A player whose profile
    // exists only on this machine is first asked to sign in.
    struct Profiles {
        // Asks the player to sign in first, if his profile exists only on this machine; true if it did.
        std::function<bool()> asksToSignIn;
        Callback<const std::string& /*name*/, Callback<> /*done*/> create;
        Callback<Ptr<QV_Login>> offer;
        Callback<> leave;  // gives the machine back to its owner
    };
    explicit AsyncSocialLogin(Profiles profiles) : profiles_(std::move(profiles)) {}
    ~AsyncSocialLogin() { ExpireMark(); }

    // Starts signing in to the account. If the profile is linked already, asks whether to leave the account.
    // `whenLinked` is called after the profile was linked, for an action that needs a name.
    void Begin(Callback<> whenLinked = {});
    // Asks a visitor to create his account again if the service has lost it. Without one, he couldn't come back to his
    // progress after signing out.
    void ReplaceLostAccount();
    void OnLoggedIn();  // call it after each login to a profile; also renews the account's token
    // Call it at the start, if the player has no profile. Signs out everybody who doesn't play here now, because the
    // service may not have heard of it when they left. Also leaves an account that the present profile isn't linked
    // with: somebody may have typed its password here, and closed the game before choosing.
    static void SignOthersOut();
    static bool IsLinked();    // whether the present profile is linked with the account
    static bool OffersName();  // the player could use the account's name, but others see him under another one
    void TakeName();           // uses the account's name from now on
    // The settings with which the account's owner starts playing here. The machine may belong to somebody else, who
    // gets it back when he signs out.
    static engine::Json SettingsOf(const std::string& userName);
    static std::string NameBefore();  // name of the player who gets the machine back; empty if there is none
    void SignOut();                   // this machine can't use the account any more

private:
    void AskForPassword();
    void FindProfile();
    void OnFound(List<QV_User> profiles);
    void Link();
    void OnLinked();
    void AskWhetherToLeave();
    void AskForShownName();

    Profiles profiles_;
    Callback<> whenLinked_;
};
