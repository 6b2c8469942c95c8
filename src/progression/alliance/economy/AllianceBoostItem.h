#pragma once
#include <cstdint>
#include <string>

#include "core/GameClock.h"
#include "core/ItemTypes.h"
#include "engine/base/Fields.h"

enum class eAllianceBoostID : int;

// What works for a whole alliance for a while: a multiplier of its points, which one of its members has earned, or a
// boost of its robots, which a leader has bought.
struct AllianceBoostItem {
    std::string m_ID, m_UserName, m_DisplayName;  // the latter two of who brought it
    eAlliancePointMultiplierItemType m_Subtype1 = eAlliancePointMultiplierItemType::MULTIPLIER_1;
    eAllianceBoostID m_Boost{};       // none: it is a multiplier
    std::int64_t m_EndTimeStamp = 0;  // until when it waits to be started; then, until when it works
    FIELDS(m_ID, m_UserName, m_DisplayName, m_Subtype1, m_Boost, m_EndTimeStamp)

    std::int64_t TimeRemaining() const;  // seconds, at least 0
    bool IsExpired() const { return m_EndTimeStamp < GameClock::Seconds(); }
};
