#pragma once
#include <string>

#include "core/Currency.h"
#include "progression/EntryEligibilty.h"

class PlayerTeamSystem;
namespace engine {
class Json;
}

// What a live event costs, and whom it lets in: the robots that the rules name, and accounts of that level.
class ModeData : public EntryEligibilty {
public:
    ModeData() = default;
    explicit ModeData(const engine::Json& data);

    eCurrency costType = eCurrency::None;
    int cost = 0, disc_cost = -1;  // the second while the price is reduced; below 0: never
    bool IsDiscounted = false;     // for whoever reduces it; nothing in the game does so by itself
    int unlockLevel = 0;
    bool season_pass = false;  // for those who have it
    std::string iconName, bgName;

    // A place on earth that the player must be near: he is asked when he chooses such an event.
    double latitude = 0, longitude = 0, radius = 0;
    std::string locationStr;

    int Cost() const { return IsDiscounted && disc_cost >= 0 ? disc_cost : cost; }
    bool GetEligibilityLocation() const { return latitude != 0 && longitude != 0 && radius != 0; }
    bool GetEligibilityActive() const { return GetValid(); }  // some robots must stay away
    std::string GetUnmetRule() const;  // what the player's robots lack, in words; empty when some of them may come
    void ConvertEventTo(const PlayerTeamSystem& teams);  // to the show that the player has chosen for his team

private:
    void ReadRules(const engine::Json& rules);
};
