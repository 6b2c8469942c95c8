#include "online/frontend/SocialBridge.h"

#include "core/GameClock.h"
#include "engine/resources/Settings.h"
#include "online/service/Ask.h"

// The token only works on this machine, so it may be stored in the settings.
static constexpr const char* Key = "QV_FB_ID";

static struct : engine::Tracked {
} waits;  // owner of the callbacks, so that an answer always counts, even if the caller is gone

static void Keep(const SocialAccount& account) {
    account.id.empty() ? Settings::Delete(Key) : Settings::SetText(Key, engine::PrintJson(account));
    Settings::Save();
}

SocialAccount SocialBridge::Account() { return engine::FromJson<SocialAccount>(Settings::GetText(Key)).Or({}); }
bool SocialBridge::IsSignedIn() {
    SocialAccount account = Account();
    return !account.id.empty() && GameClock::Seconds() < account.expires;
}
void SocialBridge::Logout() { Keep({}); }

LeaveSocial SocialBridge::Leaving(bool alsoProfile) {
    SocialAccount account = Account();
    return {{"fb", account.id}, account.token, alsoProfile};
}

void SocialBridge::Renew(Callback<> done) {
    SocialAccount account = Account();
    AskService(UpdateToken{{"fb", account.id}, account.token, account.expires},
               {&waits, [account, done](auto& renewed) mutable {
                    const bool isSame = Account().id == account.id;
                    if (renewed && isSame) account.expires = renewed->expires, Keep(account);
                    // The service doesn't know the account, so the player has to sign in again.
                    if (renewed.IsRefused() && isSame) Logout();
                    done();
                }});
}

void SocialBridge::Login(const std::string& name, const std::string& password, bool isNew, Done done) {
    auto answered = [done, isNew](auto& account) {
        if (account) Keep(*account);
        done(account            ? Outcome::SignedIn
             : account.IsLost() ? Outcome::NoAnswer
             : isNew            ? Outcome::NameTaken
                                : Outcome::WrongPassword);
    };
    if (isNew) AskService(CreateSocial{name, password}, {&waits, answered});
    else AskService(SignInSocial{name, password}, {&waits, answered});
}
