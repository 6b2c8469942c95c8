#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

namespace localservice {

// What bots have done for their alliances. Players' games report theirs.
class ClanMerits {
public:
    ClanMerits(const State& state, const std::string& alliance);
    void Tell(const std::string& number, Json& profile) const;  // adds a bot's merits to its public profile
    static void TellWithoutAlliance(const State& state, const std::string& number, Json& profile);
    // Saves the merits of a bot that leaves the alliance.
    static void Remember(State& state, const std::string& alliance, const std::string& number);

private:
    // Merits in earlier alliances, and the gifts that the service has counted.
    static Merits Before(const PlayerRecord& account);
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
