#pragma once

enum class eGameMode : int;

// The game mode that the player is in.
struct PlayedMode {
    eGameMode m_gameMode{};
    // The player is on a menu screen that belongs to no game mode, such as the home screen.
    bool isAway = false;
    bool isSponsored = false;  // the fight belongs to a sponsor's event, in which synergies don't count

    static const PlayedMode& Now() { return *now_; }
    static eGameMode Mode() { return Now().m_gameMode; }
    static eGameMode Here() { return Now().isAway ? eGameMode{} : Mode(); }

protected:
    static const PlayedMode nowhere_;
    static inline const PlayedMode* now_ = &nowhere_;
};
inline const PlayedMode PlayedMode::nowhere_;
