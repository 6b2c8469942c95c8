#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Tracked.h"
#include "save/KeptRecord.h"

// The player's alliance. Alliances come later; until then nobody is in one, and the saved state is kept as it is.
class AllianceManager : public engine::Tracked, public KeptRecord {
public:
    void Update(std::int64_t /*now*/) {}
    void DeregisterCallbacksAndDestroy() {}
    bool ReceiveInvites() const { return true; }
    static bool IsInAlliance() { return false; }
    static bool HasViewedAlliance();  // the player has opened the alliance screen once
    // From the service's message about a profile locked on another device; empty when it names none.
    static std::string GetLockedProfileUsername(std::string_view errorMsg);

    static bool IsMultipleConnectionDetected;  // the account plays on another device: nothing may be saved
    static std::string AllianceChatNotify;
};
