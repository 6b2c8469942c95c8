#pragma once
#include <cstdint>
#include <string>

#include "localservice/Clans.h"
#include "online/clan/QV_ClanWallet.h"

// The treasury of an alliance. All members may give money, and leaders spend it. Bots give something on most days.
// Their gifts are calculated from the day and their number.
namespace localservice {

void FillTreasury(State& state, Clan& clan);  // simulates up to now what bots give, request and buy
// Adds money to the treasury (sign 1) or takes it out (-1), in a member's name, by the service's names of the
// currencies. Refuses the whole booking if his role doesn't allow it or if there isn't enough money.
void BookTreasury(State& state, Clan& clan, const std::string& member, const Amounts& amounts, double sign);
QV_ClanWallet DescribeTreasury(State& state, const Clan& clan);  // with the bookings of the last days

const std::vector<Route>& ClanTreasuryRoutes();

// Simulates the store room since `from`: bots put items in, and a bot that leads the alliance gives players some.
void FillStore(State& state, const Clan& clan, std::int64_t from);
const std::vector<Route>& ClanStoreRoutes();

// Simulates the members' requests for items since `from`: bots request items and give them.
void HelpEachOther(State& state, Clan& clan, std::int64_t from);
const std::vector<Route>& ClanGiftRoutes();

}  // namespace localservice
