#pragma once
#include <cstdint>
#include <string>

#include "core/GameClock.h"
#include "core/ItemTypes.h"
#include "engine/base/Fields.h"

enum class eAllianceBoostID : int;

// A multiplier of points, which a member has earned for the alliance, or a boost for robots, which a leader has bought.
struct AllianceBoostItem {
    std::string m_ID, m_UserName, m_DisplayName;  // the names are those of the member who has earned or bought it
    eAlliancePointMultiplierItemType m_Subtype1 = eAlliancePointMultiplierItemType::MULTIPLIER_1;
    eAllianceBoostID m_Boost{};       // NONE: this is a multiplier
    std::int64_t m_EndTimeStamp = 0;  // end of the time in which it can be started; once started, end of its effect
    FIELDS(m_ID, m_UserName, m_DisplayName, m_Subtype1, m_Boost, m_EndTimeStamp)

    std::int64_t TimeRemaining() const;  // seconds, at least 0
    bool IsExpired() const { return m_EndTimeStamp < GameClock::Seconds(); }
};
