#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

namespace localservice {

// What members have done for their alliance. A player's game reports his own merits. Those of bots are calculated from
// the events since they joined. A member keeps his earlier merits when he changes alliances.
class ClanMerits {
public:
    ClanMerits(const State& state, const std::string& alliance);
    void Tell(const std::string& number, Json& profile) const;  // adds them to the member's public profile
    // For a bot without an alliance.
    static void TellWithoutAlliance(const State& state, const std::string& number, Json& profile);
    // Saves them when the member leaves.
    static void Remember(State& state, const std::string& alliance, const std::string& number);

private:
    static Merits Before(const PlayerRecord& account);  // in other alliances, and for friends
    Merits InAll(const std::string& number) const;
    double Loyalty(const std::string& number, const Json& member) const;
    int MapsFinished(const std::string& number) const;
    static void Add(Json& profile, const Merits& all, double loyaltyHere);
    const State& state_;
    const std::string alliance_;
    const Json record_;
    std::vector<Turn> seasons_, events_;
};

}  // namespace localservice
