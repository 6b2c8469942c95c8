#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Ptr.h"
#include "online/backend/ServiceCall.h"

class QV_Clan;
class QV_Player;

// What most of the game asks the online service: who is signed in. QV_AsyncMultiplayer keeps it.
class QV_SignedIn {
public:
    static bool IsInitialized();     // somebody is signed in
    static Ptr<QV_Player> Player();  // none before login and after logout
    static bool isPlayerValid();
    static UserId Me();          // for calls; empty when nobody is signed in, and then they are not sent
    static Ptr<QV_Clan> Clan();  // his alliance
    static std::string ClanId();
    static inline std::string userName, name;  // of the last login, kept across runs
    static std::string OB_ID();
    static std::string OwnSetting(const std::string& name);  // where his stands: others play on this machine, too
    static bool HasMultipleDevices();

    // --- names that players have and show
    static bool IsMatched(const std::string& name1, const std::string& name2);  // as this game compares user names
    static bool IsNumeric(const std::string& text);
    static std::string GetName(const std::string& userName, const std::string& firstName, const std::string& lastName,
                               const std::string& email);

    static inline bool IsTimerInitialized = false;  // the service has told the time: GameClock.h
};
