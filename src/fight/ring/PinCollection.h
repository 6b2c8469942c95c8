#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "fight/ring/RingTypes.h"

// How likely a robot gives up in a hold while its health is in this range. All values are from 0 to 1.
struct PinConditions {
    float m_minHealth = 0, m_maxHealth = 1, m_probability = 0;
    FIELDS(m_minHealth, m_maxHealth, m_probability)
    bool CheckHealthConditions(float health, float draw) const {
        return health >= m_minHealth && health <= m_maxHealth && draw <= m_probability;
    }
};

struct Pin {
    ePinType m_type{};
    std::vector<PinConditions> m_pinConditions;
    FIELDS(m_type, m_pinConditions)
};

struct PinCollection {
    OrderedMap<std::string, Pin> m_pinDict;
    FIELDS(m_pinDict)

    static const PinCollection& Get();
    bool CheckHealthConditions(ePinType type, float health) const;  // draws whether the robot gives up
};
