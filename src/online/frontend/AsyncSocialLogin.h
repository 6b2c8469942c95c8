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

// The account that the player has beside his profile: with its name and password he finds the profile again. It may
// belong to no profile yet, to the one that is played, or to another; then the player chooses between the two.
class AsyncSocialLogin : public engine::Tracked, public OneARun<AsyncSocialLogin> {
public:
    // How the player gets a profile, with that name if it can be, how he is asked whether he wants another one, and
    // how he goes on with one that he had. Who plays without his own is asked to sign in there first.
    struct Profiles {
        std::function<bool()> asksToSignIn;  // whether he had to be asked
        Callback<const std::string& /*name*/, Callback<> /*done*/> create;
        Callback<Ptr<QV_Login>> offer;
        Callback<> leave;  // to whom the machine belongs
    };
    explicit AsyncSocialLogin(Profiles profiles) : profiles_(std::move(profiles)) {}
    ~AsyncSocialLogin() { ExpireMark(); }

    // The player wants to sign in there; whose profile is linked is asked whether to leave. Who has wanted a name for
    // something goes on with that, `whenLinked`.
    void Begin(Callback<> whenLinked = {});
    void OnLoggedIn();         // to a profile: who plays stays signed in there, too
    static bool IsLinked();    // the profile that is played
    static bool OffersName();  // others see the player by another name than the account's
    void TakeName();           // and see him by that one now
    // With what another one begins to play here, at a machine that may be a friend's: who signs out leaves it to him.
    static engine::Json SettingsOf(const std::string& userName);
    static std::string NameBefore();  // to whom the machine goes back then; empty: to nobody else
    void SignOut();                   // this machine can't speak for his account any more

private:
    void FindProfile();
    void OnFound(List<QV_User> profiles);
    void Link();
    void OnLinked();
    void AskWhetherToLeave();
    void AskForShownName();

    Profiles profiles_;
    Callback<> whenLinked_;
};
