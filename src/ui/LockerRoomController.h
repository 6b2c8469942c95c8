#pragma once
#include "engine/base/Event.h"
#include "ui/ParticleSpawnner.h"

// The effects around the robot on the character screen's stage.
class LockerRoomController : public engine::UIView {
public:
    MEMBER_ENUM(eLockerRoomVFX, NONE = -1, LEVELUP, RANKUP, OVERDRIVE, UNLOCK, TTL)

    void PlayVFX(eLockerRoomVFX vfx);
    static Event<> OnHapticPulse;  // for devices that can shake

protected:
    WIDGET(ParticleSpawnner, vfxLevelUp);
    WIDGET(ParticleSpawnner, vfxRankUp);
    WIDGET(ParticleSpawnner, vfxOverdrive);
    WIDGET(ParticleSpawnner, vfxUnlock);
    WIDGET(ParticleSpawnner, vfxTTL);
};
