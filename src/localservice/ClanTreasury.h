#pragma once
#include <cstdint>
#include <string>

#include "localservice/Clans.h"
#include "online/clan/QV_ClanWallet.h"

// The treasury of an alliance. All members may give, its leaders spend. The service's own members give on most days;
// what they gave is worked out from the day and their number.
namespace localservice {

void FillTreasury(State& state, Clan& clan);  // with what the service's own members have given up to now
// Into it (sign 1) or out of it (-1), by the service's names of the currencies, as one member's doing. Refuses as a
// whole what his role does not allow, and what is not there.
void BookTreasury(State& state, Clan& clan, const std::string& member, const Amounts& amounts, double sign);
QV_ClanWallet DescribeTreasury(State& state, const Clan& clan);  // with the bookings of the last days

const std::vector<Route>& ClanTreasuryRoutes();

// Since `from` the service's own members have put something into the store room, and a leader among them has thought of
// the players.
void FillStore(State& state, const Clan& clan, std::int64_t from);
const std::vector<Route>& ClanStoreRoutes();

// Members ask each other for things, and give. Since `from` the service's own did so, too.
void HelpEachOther(State& state, Clan& clan, std::int64_t from);
const std::vector<Route>& ClanGiftRoutes();

}  // namespace localservice
