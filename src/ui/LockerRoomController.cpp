#include "ui/LockerRoomController.h"

#include "engine/input/Feedback.h"

LAYOUT_CLASS(LockerRoomController);

void LockerRoomController::PlayVFX(eLockerRoomVFX vfx) {
    const Ref<ParticleSpawnner>* effects[] = {&vfxLevelUp, &vfxRankUp, &vfxOverdrive, &vfxUnlock, &vfxTTL};
    if (vfx < eLockerRoomVFX::LEVELUP || vfx > eLockerRoomVFX::TTL) return;
    (*effects[Number(vfx)])->PlayParticle();
    if (vfx != eLockerRoomVFX::TTL) Feedback::Trigger(Feedback::Type::Failure);
}
