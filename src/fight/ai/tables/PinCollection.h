#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// The holds that end a fight of the older kind.
ENUM(ePinType, None, Generic, Hold_2, Hold_3, Hold_4, Hold_5, Hold_6, Hold_7, Hold_8, Hold_9, Hold_10, Hold_11, Hold_12,
     Hold_13, Hold_14, Hold_15, Hold_16, Hold_17, Hold_18, Hold_19, Hold_20, Hold_21, Hold_22, Hold_23, Hold_24,
     Hold_25, Hold_26, Hold_27, Hold_28, Hold_29, Hold_30, Hold_31, Hold_32, Hold_33, Hold_34, Hold_35, Hold_36,
     Hold_37, Hold_38, Hold_39, Hold_40, Hold_41, Hold_42, Hold_43)

// A band of the victim's health, both ends in it, with the hold's chance from 0 to 1.
struct PinConditions {
    std::string index;
    float m_minHealth = 0, m_maxHealth = 0, m_probability = 0;
    FIELDS(index, m_minHealth, m_maxHealth, m_probability)

    bool CheckHealthConditions(float a_health, float a_probability) const {
        return m_minHealth <= a_health && a_health <= m_maxHealth && a_probability <= m_probability;
    }
};

struct Pin {
    std::string m_key, m_name;
    std::vector<PinConditions> m_pinConditions;
    bool m_isSpecial = false;
    ePinType m_type = ePinType::None;
    FIELDS(m_key, m_name, m_pinConditions, m_isSpecial, m_type)
};

class PinCollection {
public:
    void Initialize();
    Pin GetPinWithKey(const std::string& a_key) const { return m_pinDict.at(a_key); }
    bool CheckHealthConditions(ePinType a_pinType, float a_health) const;  // draws whether the hold succeeds

    OrderedMap<std::string, Pin> m_pinDict;
    FIELDS(m_pinDict)
};
