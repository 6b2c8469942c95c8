#include "fight/ai/tables/PinCollection.h"

#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(PinCollection)

void PinCollection::Initialize() {
    constexpr const char* path = "10_PinCollection/PinCollection";
    if (!Resources::Has<PinCollection>(path)) return;
    if (auto shipped = Resources::Load<PinCollection>(path)) m_pinDict = shipped->m_pinDict;
}

bool PinCollection::CheckHealthConditions(ePinType a_pinType, float a_health) const {
    float drawn = Random::Game.Value();
    for (auto& [key, pin] : m_pinDict) {
        if (pin.m_type != a_pinType) continue;
        for (const PinConditions& band : pin.m_pinConditions)
            if (band.CheckHealthConditions(a_health, drawn)) return true;
        return false;
    }
    return false;
}
