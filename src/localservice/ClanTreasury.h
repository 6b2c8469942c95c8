#pragma once
#include <cstdint>
#include <string>

#include "localservice/Clans.h"
#include "online/clan/QV_ClanWallet.h"

// Members give money to the alliance's treasury, and leaders spend it.
namespace localservice {

void FillTreasury(State& state, Clan& clan);  // simulates up to now what bots give, request and buy
// `sign` is 1 to add money and -1 to take it out. Refuses if the member's role forbids it or if money is missing.
void BookTreasury(State& state, Clan& clan, const std::string& member, const Amounts& amounts, double sign);
QV_ClanWallet DescribeTreasury(State& state, const Clan& clan);  // with the bookings of the last days

const std::vector<Route>& ClanTreasuryRoutes();

// Simulates since `from` how bots fill and use the store room.
void FillStore(State& state, const Clan& clan, std::int64_t from);
const std::vector<Route>& ClanStoreRoutes();

// Simulates since `from` how bots request items and give them.
void HelpEachOther(State& state, Clan& clan, std::int64_t from);
const std::vector<Route>& ClanGiftRoutes();

}  // namespace localservice
