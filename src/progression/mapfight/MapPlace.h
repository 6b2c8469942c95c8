#pragma once
#include <vector>

#include "engine/base/Ptr.h"

class CharacterDetails;
class EpisodeData;
class EpisodeNode;
class MapProgress;
struct FightCount;

// A node to remember. Holds its map as well, so that a node of another map can't get the same address.
struct KnownNode {
    Ptr<EpisodeData> map;
    const EpisodeNode* node = nullptr;
    bool operator==(const KnownNode& other) const { return node == other.node; }
};

// The node at which the player stands on a map, in any mode.
class MapPlace {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    MapPlace();
    explicit MapPlace(MapProgress* progress);
    bool IsThere() const { return node_ != nullptr; }
    MapProgress* Progress() const { return progress_; }
    const EpisodeNode* Node() const { return node_; }
    KnownNode Known() const;

    FightCount Fights() const;  // won fights, and all fights on the player's path
    int StepCost() const;       // energy for the step to this node, even if it is paid
    int EnergyCost() const;     // energy that the player must pay now: 0 if the node was entered before
    bool IsTriedAgain() const;  // the player has entered this node before
    bool IsPaid() const;        // the player has paid for the node, and hasn't won there yet
    bool IsReward() const;
    bool IsChoice() const;      // the player takes one of several fights
    bool IsPlayersOwn() const;  // a map of the story or of a live event
    bool IsShared() const;      // members of an alliance fight at the nodes of this map side by side
    bool IsFightKnown() const;
    bool IsParting() const { return OpenNodes().size() > 1; }
    bool OffersAdvantage() const;  // the player may still choose an enhancement for the fight at this node
    bool IsBarred() const;         // the player's robots don't meet the node's rules
    // Whether the player has something to decide or to read on the map before the next fight.
    bool IsLeftToMap() const { return IsParting() || OffersAdvantage() || IsBarred(); }
    Robots Opponents() const;   // opponents at all open nodes
    bool HasOwnTeam() const;    // on a map of the player's own: robots of the player fight there, not a lent one
    bool ProposesTeam() const;  // the game proposes a team: the player fights alone here, and not with a lent robot

protected:
    MapProgress* progress_ = nullptr;
    EpisodeNode* node_ = nullptr;

private:
    std::vector<const EpisodeNode*> OpenNodes() const;
};
