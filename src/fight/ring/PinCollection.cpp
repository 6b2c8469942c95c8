#include "fight/ring/PinCollection.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "engine/resources/RecordAsset.h"

RECORD_ASSET(PinCollection)

const PinCollection& PinCollection::Get() {
    static const PinCollection none;
    auto loaded = Resources::Load<PinCollection>("10_PinCollection/PinCollection");
    return loaded ? *loaded : none;  // the resources keep the collection, so the reference stays valid
}

bool PinCollection::CheckHealthConditions(ePinType type, float health) const {
    float draw = Random::Game.Value();
    for (const auto& [key, pin] : m_pinDict)
        if (pin.m_type == type)
            return std::ranges::any_of(pin.m_pinConditions,
                                       [&](auto& band) { return band.CheckHealthConditions(health, draw); });
    return false;
}
