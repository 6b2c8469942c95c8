#pragma once

enum class eGameMode : int;

// In which mode the player is. `MapPosition` derives from it, and says where on its map.
struct PlayedMode {
    eGameMode m_gameMode{};
    bool isAway = false;       // he looks at home, at his robots or into the store, and may come back
    bool isSponsored = false;  // the fight is one of a sponsor's event: no synergy counts there

    static const PlayedMode& Now() { return *now_; }
    static eGameMode Mode() { return Now().m_gameMode; }
    static eGameMode Here() { return Now().isAway ? eGameMode{} : Mode(); }  // none while he is away

protected:
    static const PlayedMode nowhere_;
    static inline const PlayedMode* now_ = &nowhere_;
};
inline const PlayedMode PlayedMode::nowhere_;
