#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class Fight;
class RewardItem;

namespace PlayedFight {

void Prepare(const std::vector<Ptr<CharacterDetails>>& robots);
bool KnocksOutLosers(const Fight& fight);  // whether the player's robot stays knocked out after a lost fight
// The extra reward for a team whose robots all belong to the same show.
std::vector<RewardItem> ShowTeamPrize(const Fight& fight);
std::string ShowTeamText(const Fight& fight);
std::string PartText();  // text about the share of the opponent that was rewarded; empty for all or nothing
void Leave();
bool IsFreeToLeave();          // leaving has no effect, as if the fight had never begun
std::string PriceOfClosing();  // text about what closing the game now would cost; empty if nothing

}  // namespace PlayedFight
