#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class EntryEligibilty;
class EpisodeData;
class EpisodeNode;
class EventData;
class MapProgress;
class NodeFight;
class RewardItem;
struct PartTaken;
struct RobotStats;
enum class eGameMode : int;

// The map on which the player stands, whatever the game mode: the story's, a live event's, an alliance's or a ladder's.
namespace PlayedMap {

// Prepares the next fight: the one with the index `fight` among those that `node` offers. `index` is that of the node.
void Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int index, int fight = 0);
const NodeFight* NodesFight();  // the prepared fight, on the map; null before the first one

MapProgress* Progress();  // the player's progress on this map; null if there is none, as in versus
// The rewards that are certain after a win. An active belt increases all of them but the shards.
std::vector<RewardItem> PrizeOf(const NodeFight& fight, const MapProgress* map = Progress());
std::vector<RewardItem> PrizeOf(const NodeFight& fight, const MapProgress* map, PartTaken part);
// The rewards for a win in two parts: the fight's own, and what an active belt adds. XP is always in the first part.
struct PrizeParts {
    std::vector<RewardItem> own, ofBelt;
};
PrizeParts PrizeInParts(const NodeFight& fight);
// What the last win has given. `difficulty` is that of the fight, because the map may be at the next one already.
PrizeParts PrizeWon(int difficulty);
// Both parts of the reward in one list, for screens that don't show the belt's part apart.
std::vector<RewardItem> PrizeWithBelt(const NodeFight& fight, const MapProgress* map = Progress());
Ptr<EpisodeData> Episode();  // null without a map
int DifficultyIndex();
int GetDifficulty();  // see MapProgress::TargetDifficulty
int NodeIndex();
EpisodeNode* NodeAt(int node);        // this node of the current difficulty; null if there is none
const EntryEligibilty* EntryRules();  // which robots may fight on the whole map; null: all
bool IsOver();                        // the map's event has ended meanwhile
float OpponentMultiplier();           // factor on the opponents' strength
// The stats of the player's robot with the bonuses of its squad, and those of an opponent. Among opponents, only a
// rival's robots have squad bonuses.
RobotStats StatsOfOwn(const CharacterDetails& robot, const CharacterDetails* opponent = nullptr);
RobotStats StatsOfOther(const CharacterDetails& opponent, const CharacterDetails* own = nullptr);
std::vector<Ptr<CharacterDetails>> MatesOfOther();
// Chooses the opponents' outfits for cards, the map and the ring, so that none looks like one of the player's robots.
void TellApart(const std::vector<Ptr<CharacterDetails>>& opponents, eGameMode mode,
               const EventData* event = nullptr);  // null: the played event

}  // namespace PlayedMap
