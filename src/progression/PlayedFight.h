#pragma once
#include <string>
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class Fight;
class RewardItem;

// The way from the player's place on the map into a fight. What the fight's end means for him follows by itself.
namespace PlayedFight {

void Prepare(const std::vector<Ptr<CharacterDetails>>& robots);  // the fight of MapPosition, with these of his robots
bool KnocksOutLosers(const Fight& fight);                        // the player's robot, also after the fight
std::vector<RewardItem> ShowTeamPrize(const Fight& fight);       // beyond the fight's own
std::string ShowTeamText(const Fight& fight);                    // what it is for; empty for none
std::string PartText();        // of the opponent that his victory was paid for; empty for all of him
std::string WarPointsText();   // that his victory has brought his alliance; empty outside a war
void Leave();                  // before its end, for the menu
bool IsFreeToLeave();          // as if it had never begun
std::string PriceOfClosing();  // the program, now, in the middle of it; empty for none

}  // namespace PlayedFight
