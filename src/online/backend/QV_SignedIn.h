#pragma once
#include <string>

#include "engine/base/Ptr.h"
#include "online/backend/QV_ServerLayer.h"
#include "online/backend/ServiceCall.h"

class QV_Clan;
class QV_Player;

// Tells the rest of the game who is signed in. QV_AsyncMultiplayer keeps the data.
class QV_SignedIn {
public:
    static bool IsInitialized();     // somebody is signed in
    static Ptr<QV_Player> Player();  // null before login and after logout
    static bool isPlayerValid();
    static UserId Me();  // the player's id for calls; empty if nobody is signed in, and then no call is sent
    static Ptr<QV_Clan> Clan();
    static bool HasClan();  // the player is in an alliance
    static std::string ClanId();
    static inline std::string userName, name;  // of the last login, kept across runs
    static std::string OB_ID();
    // The player's own key for a setting, because others may play on this machine, too.
    static std::string OwnSetting(const std::string& name);
    static bool HasMultipleDevices();

    // --- user names and display names
    static bool IsMatched(const std::string& name1, const std::string& name2);  // as this game compares user names
    static bool IsNumeric(const std::string& text);
    static std::string GetName(const std::string& userName, const std::string& firstName, const std::string& lastName,
                               const std::string& email);
    static std::string GetName(QV_ServerLayer::DisplayName rule, const std::string& userName,
                               const std::string& firstName, const std::string& lastName, const std::string& email);

    static inline bool IsTimerInitialized = false;  // the service has told the time: GameClock.h
};
