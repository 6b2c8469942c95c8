#pragma once
#include <functional>
#include <string>

#include "core/OneARun.h"
#include "engine/base/Event.h"
#include "engine/base/JsonForward.h"
#include "online/records/QV_Types.h"

class QV_Login;
class QV_User;

// The player's social account. With its name and password, the player finds the profile again on any machine.
class AsyncSocialLogin : public engine::Tracked, public OneARun<AsyncSocialLogin> {
public:
    struct Profiles {
        // Asks the player to sign in first, if the profile exists only on this machine. Returns true if it asked.
        std::function<bool()> asksToSignIn;
        Callback<const std::string& /*name*/, Callback<> /*done*/> create;
        Callback<Ptr<QV_Login>> offer;
        Callback<> leave;
    };
    explicit AsyncSocialLogin(Profiles profiles) : profiles_(std::move(profiles)) {}
    ~AsyncSocialLogin() { ExpireMark(); }

    // Signs in to an account. If the player is signed in, asks whether to leave it. `whenLinked` is called after the
    // profile was linked with the account.
    void Begin(Callback<> whenLinked = {});
    // Asks a visitor to create the account again if the service has lost it.
    void ReplaceLostAccount();
    void OnLoggedIn();
    // Signs out visitors who don't play here now, once in each run of the game, because the service may not have heard
    // of it when they left.
    static void SignOthersOut();
    static bool IsLinked();
    static bool OffersName();  // the player could use the account's name, but other players see another one
    void TakeName();           // shows other players the account's name from now on
    // The settings with which the account's owner starts playing here.
    static engine::Json SettingsOf(const std::string& userName);
    static std::string NameBefore();  // the player who gets the machine back after a visitor; empty without a visitor
    void SignOut();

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
