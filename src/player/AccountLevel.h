#pragma once
#include <string>

enum class eGameMode : int;

// The level of the player's account, and the modes that it unlocks.
class AccountLevel {
public:
    static inline AccountLevel* Instance = nullptr;  // of the current player

    int m_CurrentXpLevel = 1;
    std::string ModesUnlocked;  // one entry like ";8;" for each unlocked mode

    static int OfPlayer() { return Instance ? Instance->m_CurrentXpLevel : 1; }
    // Level that unlocks versus (PVP_EVENT), live events (PVE_EVENT) or alliances (ALLIANCE_EVENT); 0 for other modes.
    static int UnlockLevel(eGameMode mode);
    // A mode stays open once it was unlocked, even if the developers raise the required level. They can still switch
    // alliances off.
    static bool IsModeOpen(eGameMode mode);
    static bool HasOpened(eGameMode mode);
    static void Open(eGameMode mode);  // remembers that the mode is unlocked
};
