#pragma once
#include "engine/base/Ptr.h"

class EntryEligibilty;
class EpisodeData;
class EpisodeNode;
class MapProgress;

// The place on a map that is being played, whatever the game mode: the story's, a live event's or a ladder's.
namespace MapPosition {

MapProgress* Progress();     // of the mode that is played; null where it keeps none, as in versus
Ptr<EpisodeData> Episode();  // none without a map
int Difficulty();
int NodeIndex();
int FightIndex();               // among the fights that the node offers
EpisodeNode* NodeAt(int node);  // of this difficulty; null where there is none
inline EpisodeNode* Node() { return NodeAt(NodeIndex()); }
const EntryEligibilty* EntryRules();  // which robots may fight on the whole map; null: all
float OpponentMultiplier();           // by which an event scales its opponents

}  // namespace MapPosition
