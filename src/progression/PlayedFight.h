#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class Fight;
class RewardItem;

// Starts the fight at the player's place on the map. The results of the fight are then applied automatically.
namespace PlayedFight {

// Prepares the fight of MapPosition, with these robots of the player.
void Prepare(const std::vector<Ptr<CharacterDetails>>& robots);
bool KnocksOutLosers(const Fight& fight);  // whether the player's robot stays knocked out after a lost fight
// Extra reward for a team whose robots all belong to the same show.
std::vector<RewardItem> ShowTeamPrize(const Fight& fight);
std::string ShowTeamText(const Fight& fight);  // text about the reward for a team of one show; empty if there is none
std::string PartText();        // text about the share of the opponent that was rewarded; empty for all or nothing
void Leave();                  // ends the fight early and returns to the menu
bool IsFreeToLeave();          // leaving has no effect, as if the fight had never begun
std::string PriceOfClosing();  // text about what closing the game now would cost; empty if nothing

}  // namespace PlayedFight
