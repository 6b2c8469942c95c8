#include "ui/LockerRoomController.h"

LAYOUT_CLASS(LockerRoomController);

Event<> LockerRoomController::OnHapticPulse;

void LockerRoomController::PlayVFX(eLockerRoomVFX vfx) {
    const Ref<ParticleSpawnner>* effects[] = {&vfxLevelUp, &vfxRankUp, &vfxOverdrive, &vfxUnlock, &vfxTTL};
    if (vfx < eLockerRoomVFX::LEVELUP || vfx > eLockerRoomVFX::TTL) return;
    (*effects[Number(vfx)])->PlayParticle();
    if (vfx != eLockerRoomVFX::TTL) OnHapticPulse();
}
