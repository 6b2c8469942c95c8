#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/ServiceCall.h"

class QV_Clan;
class QV_Player;

class QV_SignedIn {
public:
    static bool IsInitialized();
    static Ptr<QV_Player> Player();  // null before login and after logout
    static bool isPlayerValid();
    static UserId Me();  // the player's id for calls; empty if nobody is signed in
    static Ptr<QV_Clan> Clan();
    static bool HasClan();
    static std::string ClanId();
    static inline std::string userName, name;  // of the last login, also in an earlier run of the game
    static std::string OB_ID();
    // The name of a setting that belongs to this player alone, because other people may play on this machine, too.
    static std::string OwnSetting(const std::string& name);
    static bool HasMultipleDevices();

    // Whether both are the same user name. `QV_ServerLayer::IgnoreUserNameCase` ignores upper and lower case.
    static bool IsMatched(const std::string& name1, const std::string& name2);
    static bool IsNumeric(const std::string& text);
    static std::string GetName(const std::string& userName, const std::string& firstName, const std::string& lastName,
                               const std::string& email);
    static std::string GetName(QV_ServerLayer::DisplayName rule, const std::string& userName,
                               const std::string& firstName, const std::string& lastName, const std::string& email);

    static inline bool IsTimerInitialized = false;
};
