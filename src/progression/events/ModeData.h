#pragma once
#include <string>

#include "core/Currency.h"
#include "engine/base/JsonForward.h"
#include "progression/EntryEligibilty.h"

class PlayerTeamSystem;

// The price of a live event, and whom it lets in.
class ModeData : public EntryEligibilty {
public:
    ModeData() = default;
    explicit ModeData(const engine::Json& data);

    eCurrency costType = eCurrency::None;
    int cost = 0, disc_cost = -1;  // `disc_cost`: the reduced price; below 0: none
    bool IsDiscounted = false;     // the reduced price counts; nothing in the game turns this on
    int unlockLevel = 0;
    bool season_pass = false;  // only for players with a season pass
    std::string iconName, bgName;

    // A place on earth, used only in reports.
    double latitude = 0, longitude = 0, radius = 0;
    std::string locationStr;

    int Cost() const { return IsDiscounted && disc_cost >= 0 ? disc_cost : cost; }
    bool GetEligibilityLocation() const { return latitude != 0 && longitude != 0 && radius != 0; }
    bool GetEligibilityActive() const { return GetValid(); }
    std::string GetUnmetRule() const;  // text about what the player's robots lack; empty if some may enter
    void ConvertEventTo(const PlayerTeamSystem& teams);  // adapts the rules to the show that the player has chosen

private:
    void ReadRules(const engine::Json& rules);
};
