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

// That fight of the node comes next. index: of the node.
void Enter(eGameMode mode, const Ptr<EpisodeData>& episode, EpisodeNode& node, int index, int fight = 0);
const NodeFight* NodesFight();  // null before the first one

MapProgress* Progress();  // null where the mode keeps none, as in versus
// What a win there brings for sure: a belt gives more of everything but shards.
std::vector<RewardItem> PrizeOf(const NodeFight& fight, const MapProgress* map = Progress());
std::vector<RewardItem> PrizeOf(const NodeFight& fight, const MapProgress* map, PartTaken part);
// The same in two parts: the fight's own, and all that a running belt makes more of it and adds. XP stands in the first
// one: few are large.
struct PrizeParts {
    std::vector<RewardItem> own, ofBelt;
};
PrizeParts PrizeInParts(const NodeFight& fight);
// What the last win has brought. The map may be at the next difficulty already, and wants to hear that of the fight.
PrizeParts PrizeWon(int difficulty);
// With what a running belt adds of its own, where both aren't shown side by side.
std::vector<RewardItem> PrizeWithBelt(const NodeFight& fight, const MapProgress* map = Progress());
Ptr<EpisodeData> Episode();  // none without a map
int DifficultyIndex();
int GetDifficulty();  // as MapProgress::TargetDifficulty
int NodeIndex();
EpisodeNode* NodeAt(int node);        // of this difficulty; null where there is none
const EntryEligibilty* EntryRules();  // which robots may fight on the whole map; null: all
bool IsOver();                        // its event has ended meanwhile
float OpponentMultiplier();           // by which an event scales its opponents
// The player's robot as strong as his squad makes it here, and who waits here. Only a rival's robots know each other.
RobotStats StatsOfOwn(const CharacterDetails& robot, const CharacterDetails* opponent = nullptr);
RobotStats StatsOfOther(const CharacterDetails& opponent, const CharacterDetails* own = nullptr);
std::vector<Ptr<CharacterDetails>> MatesOfOther();
// What opponents wear, wherever a card, the map or the ring shows them: nobody looks like one of the player's robots.
void TellApart(const std::vector<Ptr<CharacterDetails>>& opponents, eGameMode mode,
               const EventData* event = nullptr);  // a live one; none: the played one

}  // namespace PlayedMap
