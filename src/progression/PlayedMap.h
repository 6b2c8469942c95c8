#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class DynamicAbilityGroup;
class EntryEligibilty;
class EpisodeData;
class EpisodeNode;
class EventData;
class MapProgress;
class NodeFight;
class RewardItem;
struct PrizeParts;
struct RobotStats;
enum class eGameMode : int;

// The map on which the player stands, whatever the game mode.
namespace PlayedMap {

void Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int fight = 0);
void SetFights(const EpisodeNode& node);
const NodeFight* NodesFight();  // the fight that the player has chosen at the node; null if there is none

MapProgress* Progress();  // the player's progress on this map; null if there is none, as in versus
PrizeParts PrizeInParts(const NodeFight& fight);
std::vector<RewardItem> PrizeWithBelt(const NodeFight& fight);
// What the latest win has given. `difficulty` is that of the fight, because the map may be at the next one already.
PrizeParts PrizeWon(int difficulty);
Ptr<EpisodeData> Episode();  // null without a map
int DifficultyIndex();
int GetDifficulty();
int NodeIndex();
EpisodeNode* NodeAt(int node);  // this node of the current difficulty; null if there is none
// Undefeated nodes that lend this node abilities.
std::vector<const EpisodeNode*> GetInfluencers(const EpisodeNode& node);
// Undefeated nodes to which this node lends its ability.
std::vector<const EpisodeNode*> GetInfluenced(const EpisodeNode& node);
// The node's own ability, or else the first one that another node lends it.
Ptr<DynamicAbilityGroup> GetAbility(const EpisodeNode& node);
const EntryEligibilty* EntryRules();  // which robots may fight on the whole map; null: all
bool IsOver();
float OpponentMultiplier();
RobotStats StatsOfOwn(const CharacterDetails& robot, const CharacterDetails* opponent = nullptr);
RobotStats StatsOfOther(const CharacterDetails& opponent, const CharacterDetails* own = nullptr);
std::vector<Ptr<CharacterDetails>> MatesOfOther();
// Chooses the opponents' outfits, so that no opponent looks like one of the player's robots.
void TellApart(const std::vector<Ptr<CharacterDetails>>& opponents, eGameMode mode,
               const EventData* event = nullptr);  // null: the played event

}  // namespace PlayedMap
