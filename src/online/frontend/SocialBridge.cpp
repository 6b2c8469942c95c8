#include "online/frontend/SocialBridge.h"

#include "core/GameClock.h"
#include "core/PerRun.h"
#include "engine/resources/Settings.h"
#include "online/backend/Ask.h"

// The setting that holds the player's social account. The account's token only works on this machine, so it may be
// stored.
static constexpr const char* Key = "QV_FB_ID";

static struct : engine::Tracked {
    // Owns the callbacks, so that they are called even if the caller is gone.
} waits;

// The account whose password was typed since the start of the game. Only `Use` writes it to the settings, so that the
// next player at this machine can't get in before.
static PerRun<SocialAccount> typed;

static void Keep(const SocialAccount& account) {
    account.id.empty() ? Settings::Delete(Key) : Settings::SetText(Key, engine::PrintJson(account));
    Settings::Save();
}

static SocialAccount Read(const std::string& stored) { return engine::FromJson<SocialAccount>(stored).Or({}); }
SocialAccount SocialBridge::Account() {
    const SocialAccount stored = Read(Settings::GetText(Key));
    return typed.id.empty() || typed.token == stored.token ? stored : typed;
}
bool SocialBridge::IsSignedIn() {
    SocialAccount account = Account();
    return !account.id.empty() && GameClock::Seconds() < account.expires;
}
void SocialBridge::Logout() { typed = SocialAccount(), Keep({}); }

LeaveSocial SocialBridge::Leaving(const SocialAccount& account, bool alsoProfile) {
    return {{"fb", account.id}, account.token, alsoProfile};
}

bool SocialBridge::IsTyped() { return !typed.id.empty(); }

void SocialBridge::Use(Callback<bool> done) {
    SocialAccount account = Account();
    AskService(UpdateToken{{"fb", account.id}, account.token, account.expires},
               {&waits, [account, done](auto& used) mutable {
                    const bool isSame = Account().token == account.token;
                    if (used && isSame) account.expires = used->expires, Keep(account);
                    // The token has ended, or the service doesn't know it, so the player has to sign in again.
                    if (used.IsRefused() && isSame) Logout();
                    done(used && isSame);
                }});
}

void SocialBridge::Leave() {
    const SocialAccount account = Account();
    if (account.id.empty()) return;
    AskService(Leaving(account), {&waits, [token = account.token](auto& left) {
                                      if (!left.IsLost() && Account().token == token) Logout();
                                  }});
}
void SocialBridge::LeaveIn(const std::string& folder) {
    const SocialAccount account = Read(Settings::Of(folder)[Key].Text());
    if (account.id.empty() || account.id == Account().id) return;
    AskService(Leaving(account), {&waits, [folder](auto& left) {
                                      if (!left.IsLost())
                                          (void)Settings::LayFor(folder, engine::Json::Object({{Key, ""}}));
                                  }});
}

void SocialBridge::Login(const std::string& name, const std::string& password, bool isNew, Done done) {
    auto answered = [done, isNew](auto& account) {
        if (account) typed = *account;
        done(account                                            ? Outcome::SignedIn
             : account.IsLost()                                 ? Outcome::NoAnswer
             : isNew                                            ? Outcome::NameTaken
             : account.Error().err_code == SignInSocial::Locked ? Outcome::TooManyTries
                                                                : Outcome::WrongPassword);
    };
    if (isNew) AskService(CreateSocial{name, password}, {&waits, answered});
    else AskService(SignInSocial{name, password}, {&waits, answered});
}
