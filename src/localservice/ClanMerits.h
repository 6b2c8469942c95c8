#pragma once
#include <string>
#include <vector>

#include "localservice/Calendar.h"
#include "localservice/Clans.h"

namespace localservice {

// What members have done for their alliance. A player's game tells it of him; for its own players the service works it
// out, from the events that there have been since they came.
class ClanMerits {
public:
    ClanMerits(const State& state, const Clan& clan);
    void Tell(const std::string& number, Json& profile) const;  // in what others read of him
    static void TellOfLoner(Json& profile);                     // who is in no alliance, but has given to friends

private:
    double Loyalty(const std::string& number) const;
    int MapsFinished(const std::string& number) const;
    int CountGifts(const std::string& number) const;
    const State& state_;
    const Clan& clan_;
    std::vector<Turn> seasons_, events_;
};

}  // namespace localservice
