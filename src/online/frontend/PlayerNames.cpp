#include "online/frontend/PlayerNames.h"

#include "app/GameSwitches.h"
#include "config/Localization.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"

using S = QV_AsyncMultiplayer;

bool PlayerNames::IsFBLinked() { return S::IsInitialized() && S::Player()->IsFBLinked(); }
bool PlayerNames::IsGuest() { return S::IsInitialized() && S::Player()->bIsGuest && !IsFBLinked(); }
bool PlayerNames::IsNoTGuest() { return S::IsInitialized() && !IsGuest(); }

std::string PlayerNames::GetUserName() {
    if (!S::IsInitialized()) return GameSwitches::IsLocalProfile ? Localize("k_POP_LOGIN_GUEST") : "";
    if (IsGuest()) return Localize("k_POP_LOGIN_GUEST");
    const std::string& name = S::Player()->name;
    return IsFBLinked() && S::IsNumeric(name) ? Localize("k_NO_FB_NAME") : name;
}
std::string PlayerNames::GetUserName(const QV_User& user) {
    if (user.bIsBot) return user.firstName;
    if (user.firstName.empty()) return user.bIsGuest ? Localize("k_POP_LOGIN_GUEST") : user.name;
    return S::IsNumeric(user.name) ? Localize("k_NO_FB_NAME") : user.name;
}
