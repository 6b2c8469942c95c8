#pragma once
#include <vector>

#include "player/items/RewardItem.h"

// Makes a prize from a file larger at higher account levels, so that it stays worth as many minutes of play. Gear and
// kits grow as much in what they sell for: the player gets larger ones first, and then more of them. Also does what
// `UsefulPrize` does.
RewardItem GrownPrize(RewardItem prize);
// Gives robots more stars if they are too weak for the player's squad. The same goes for cores, loot cases and shards
// for such robots.
RewardItem UsefulPrize(RewardItem prize);

// The least that prizes should be worth, in minutes of play. `OfSession` is for what takes a session to win, and
// `OfEvent` for the first place and the last goal of an event.
namespace PrizeMinutes {
constexpr double Small = 1, OfSession = 3, OfEvent = 10;
}

// What the prize is worth to this player now, in cash. A robot that the player owns is worth what its copy gives.
double WorthToPlayer(const RewardItem& prize);
// Replaces gear, chips and cores that the player has enough of by shards of a loot case with a strong robot. Fights
// drop so many of them that the shards are only worth what the gear sells for. Also does what `UsefulPrize` does.
void ReplaceSpareDrops(std::vector<RewardItem>& drops);
// Adds cash if a prize is worth less to this player than `minutes` of play. If the prize has no cash yet, small
// differences don't count. Also does what `ReplaceSpareDrops` does, and replaces other items of no use by cash.
void AddCashFor(std::vector<RewardItem>& prize, double minutes);
// Adds cash and gold to the prize for something harder, so that it has at least as much of them as `easier`.
void AddMoneyOf(const std::vector<RewardItem>& easier, std::vector<RewardItem>& harder);
// Adds cash to the prize for something harder if it isn't worth more to this player than `easier`.
void AddCashAbove(const std::vector<RewardItem>& easier, std::vector<RewardItem>& harder);
// For prizes of one item. Replaces it if the player has enough of it. If it is worth less than `minutes` of play,
// gives more of it, or cash in its place. Robots stay as they are.
RewardItem PrizeFor(RewardItem prize, double minutes);
// For a prize that must stay in this currency. Returns `amount`, or more if that is worth less than `minutes` of play.
int MoneyFor(eCurrency currency, int amount, double minutes);
