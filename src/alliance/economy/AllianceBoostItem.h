#pragma once
#include <cstdint>
#include <string>

#include "economy/ItemTypes.h"
#include "engine/base/Fields.h"

// A multiplier of an alliance's points, which one of its members has earned for it.
struct AllianceBoostItem {
    std::string m_ID, m_UserName, m_DisplayName;  // the latter two of who earned it
    eAlliancePointMultiplierItemType m_Subtype1 = eAlliancePointMultiplierItemType::MULTIPLIER_1;
    std::int64_t m_EndTimeStamp = 0;  // until when it waits to be started; then, until when it works
    FIELDS(m_ID, m_UserName, m_DisplayName, m_Subtype1, m_EndTimeStamp)

    std::int64_t TimeRemaining() const;  // seconds, at least 0
    bool IsExpired() const { return TimeRemaining() == 0; }
};
