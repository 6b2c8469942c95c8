#include "online/frontend/PlayerNames.h"

#include <cctype>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/RegexCheck.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

bool PlayerNames::IsFBLinked() { return S::IsInitialized() && S::Player()->IsFBLinked(); }
bool PlayerNames::IsGuest() { return S::IsInitialized() && S::Player()->bIsGuest && !IsFBLinked(); }
bool PlayerNames::IsNoTGuest() { return S::IsInitialized() && !IsGuest(); }
bool PlayerNames::IsUserWithArbitraryUserName() {
    if (!S::IsInitialized() || S::Player()->bIsGuest) return false;
    return (S::IsNumeric(S::userName) && IsFBLinked()) ||
           !RegexCheck::IsInputValidForPattern(S::userName, RegexPatternType::pattern_alphabet_numbers_some_specials);
}

// Guests sign in with a GUID as their name.
static bool IsGenerated(const std::string& name) {
    return name.size() == 36 && !std::isalnum(name[8]) && name[8] == name[13] && name[8] == name[18];
}

std::string PlayerNames::GetUserName() {
    const bool isNamed = !S::userName.empty() && !IsGenerated(S::userName);
    if (!S::IsInitialized())
        return !GameSwitches::IsLocalProfile ? "" : isNamed ? S::userName : Localize("k_POP_LOGIN_GUEST");
    if (IsGuest()) return Localize("k_POP_LOGIN_GUEST");
    const std::string& name = S::Player()->name;
    return IsFBLinked() && S::IsNumeric(name) ? Localize("k_NO_FB_NAME") : name;
}
Ptr<QV_User> PlayerNames::Find(const std::string& userName) {
    if (!S::IsInitialized()) return nullptr;
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> user = clan ? clan->Recall(userName) : nullptr;
    if (auto known = QV_Friends::Own().Find(userName); !user && known) user = known->user;
    return user;
}
std::string PlayerNames::Of(const std::string& userName, const std::string& heard) {
    Ptr<QV_User> user = Find(userName);
    return user ? GetUserName(*user) : heard;
}
std::string PlayerNames::GetUserName(const QV_User& user) {
    if (user.bIsBot) return user.firstName;
    if (user.firstName.empty()) return user.bIsGuest ? Localize("k_POP_LOGIN_GUEST") : user.name;
    return S::IsNumeric(user.name) ? Localize("k_NO_FB_NAME") : user.name;
}
