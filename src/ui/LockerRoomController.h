#pragma once
#include "ui/ParticleSpawnner.h"

// Plays the effects around the robot on the character screen.
class LockerRoomController : public engine::UIView {
public:
    MEMBER_ENUM(eLockerRoomVFX, NONE = -1, LEVELUP, RANKUP, OVERDRIVE, UNLOCK, TTL)

    void PlayVFX(eLockerRoomVFX vfx);

protected:
    WIDGET(ParticleSpawnner, vfxLevelUp);
    WIDGET(ParticleSpawnner, vfxRankUp);
    WIDGET(ParticleSpawnner, vfxOverdrive);
    WIDGET(ParticleSpawnner, vfxUnlock);
    WIDGET(ParticleSpawnner, vfxTTL);
};
