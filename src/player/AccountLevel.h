#pragma once
#include <string>

enum class eGameMode : int;

class AccountLevel {
public:
    static inline AccountLevel* Instance = nullptr;

    int m_CurrentXpLevel = 1;
    std::string ModesUnlocked;  // one entry like ";8;" for each mode that the player has entered

    static int OfPlayer() { return Instance ? Instance->m_CurrentXpLevel : 1; }
    // Level that unlocks versus (PVP_EVENT), live events (PVE_EVENT) or alliances (ALLIANCE_EVENT); 0 for other modes.
    static int UnlockLevel(eGameMode mode);
    // A mode that the player has entered stays open, even if its required level is raised.
    static bool IsModeOpen(eGameMode mode);
    static bool HasOpened(eGameMode mode);
    static void Open(eGameMode mode);
};
