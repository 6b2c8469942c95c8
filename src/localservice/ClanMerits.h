#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"

namespace localservice {

// What members have done for their alliance. A player's game tells it of him; for its own players the service works it
// out, from the events that there have been since they came. What they did for others before stays theirs.
class ClanMerits {
public:
    ClanMerits(const State& state, const std::string& alliance);
    void Tell(const std::string& number, Json& profile) const;  // in what others read of him
    static void TellOfLoner(const State& state, const std::string& number, Json& profile);       // who is in none
    static void Remember(State& state, const std::string& alliance, const std::string& number);  // he leaves now

private:
    static Merits Before(const PlayerRecord& account);  // in other alliances, and with friends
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
