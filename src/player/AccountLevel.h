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
    // Level that unlocks versus, live events or alliances; 0 for modes that are always open.
    static int UnlockLevel(eGameMode mode);
    // A mode stays open once it was unlocked, even if the developers raise the required level.
    static bool IsModeOpen(eGameMode mode);
    static bool HasOpened(eGameMode mode);
    static void Open(eGameMode mode);  // remembers that the mode is unlocked
};
