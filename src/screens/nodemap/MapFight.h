#pragma once
#include <utility>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Ptr.h"

class CharacterDetails;
class EpisodeNode;
class MapProgress;
class MatchUp;
struct FightCount;

// The fight at the player's place on a map, in any mode. Handles the entry fee in energy, the player's team, the health
// of the opponents, and everything else until the fight begins.
class MapFight {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    MapFight();  // on the current map; changes nothing yet
    explicit MapFight(MapProgress* progress);
    bool IsThere() const { return node_ != nullptr; }
    FightCount Fights() const;  // on this map
    int EnergyCost() const;     // energy for the step to this node; 0 if the player has already entered it
    bool IsPaid() const;        // the player has entered the node, but hasn't won there yet
    bool IsReward() const;      // the node has no fight, only a reward
    bool IsChoice() const;      // the player takes one of two fights
    bool IsShared() const;      // members of an alliance take the places of this map side by side
    // Several nodes are open, and the player chooses one on the map.
    bool IsParting() const { return OpenNodes().size() > 1; }
    bool OffersAdvantage() const;  // the player chooses an advantage on the map before the fight
    bool IsBarred() const;         // none of the player's robots may enter
    // No button outside the map may start this fight, because the player first has something to decide or read there.
    bool IsLeftToMap() const { return IsParting() || OffersAdvantage() || IsBarred(); }
    const EpisodeNode* Node() const { return node_; }
    Robots Opponents() const;  // of all open nodes

    bool ProposesTeam() const;  // the player fights alone here, with own robots
    void Gather() const;        // if so, builds the team for this fight
    void Gather(const MatchUp& match) const;
    // The game proposes a team until the player builds one. Returns a strong robot that this team leaves out because it
    // is badly damaged, preferably one that has just fought. Null if there is none.
    Ptr<CharacterDetails> WhoIsMissing() const;
    static Ptr<CharacterDetails> WhoIsMissing(const MatchUp& match, const Robots& present);
    // Returns a robot of the team that doesn't fight now, but would if it weren't badly damaged.
    static Ptr<CharacterDetails> WhoSitsOut(const MatchUp& match, const Robots& team);
    // A new robot has taken the place of another one in the proposed team, although that one could fight. Each change
    // is returned once.
    struct Change {
        Ptr<CharacterDetails> comes, goes;
    };
    static Change TakeChange();
    // The player has built a team, and one of its robots can't enter this fight. Returns a stronger robot from outside
    // the team that could, or null.
    static Ptr<CharacterDetails> WhoStaysAtHome(const MatchUp& match, const Robots& present);
    // Gives the player the node's reward. Returns false if that has finished the map.
    static bool Collect(MapProgress& progress, const EpisodeNode& node);
    void CollectRewards();               // collects the rewards of nodes without a fight, up to the next fight
    void Approach(int fight = 0) const;  // prepares the opponents of this fight

    // Starts the way to a fight. The very first fight of the game calls `enter` directly. For any other the page opens
    // on which the player chooses the robots. Returns false if the player can't fight now, and says why.
    bool Begin(int fight, Callback<> enter);
    bool CanPayEntry() const;  // False if the player has too little energy. A popup then says so.
    bool PayEntry();           // pays if possible
    // Gives the energy back to a player who can't fight any more, because others were faster or the map has closed.
    static void GiveBackEntry();
    static void PaidAtDoor(const MapProgress& map, int energy);  // remembers the energy paid for the whole map
    // The part of it that the player gets back when leaving now: all of it before the first node is won, then nothing.
    static int DueAtDoor(MapProgress& map);
    static void GiveBackAtDoor(MapProgress& map);
    // Gives back both payments when the player leaves the map, or it closes.
    static void GiveBackUnfought(MapProgress& map);

    // If too few of the player's robots can fight, the repair robot Bolts repairs all of them. This list has the
    // repaired robots with their health before. The page before the fight uses it to show the repair.
    using Healths = std::vector<std::pair<Ptr<CharacterDetails>, float>>;
    static Healths TakeRepaired();
    bool RepairsAll() const;                 // too few robots can fight, so all will be repaired
    bool RepairForNextTry() const;           // Repairs them on the map after a defeat. False: no repair is needed.
    static void Exchange(Healths& healths);  // swaps the health in the list with that of the robots

    enum class Outcome { Ready, NoFight, NoEnergy, NoRobots };
    // Prepares both teams and the place of the fight, so that it only has to be entered. `fight` counts the fights that
    // the node offers.
    Outcome Prepare(int fight = 0);
    void MeetOpponents();  // sets their health, with the damage of earlier tries
    // The share of its health to which an opponent is repaired for the next try, at least.
    static float PatchedUp(const CharacterDetails& opponent);
    static void SetFighters(const Robots& robots);  // the player's robots for this fight, instead of the proposed ones
    void Introduce(bool isChosen, Callback<> then) const;  // shows what the robots or the hosts say before the fight
    static float ChanceByItself(const Robots& robots);  // chance from 0 to 1 that these robots win an automatic fight
    // From this chance on an automatic fight begins without asking the player.
    static constexpr float SafeChance = 0.9f;
    // Fights the prepared fight automatically and at once. isSure: the player wins in any case.
    static void FightByItself(Robots robots, bool isSure = false);

protected:
    MapProgress* progress_ = nullptr;
    EpisodeNode* node_ = nullptr;

private:
    std::vector<const EpisodeNode*> OpenNodes() const;
    static void ShowSquad();
    bool IsPlayersOwn() const;  // a map of the story or of a live event
    bool IsFightKnown() const;  // the opponents are known
    bool HasOwnTeam() const;    // the player's own robots fight there, not a lent one
    bool IsTriedAgain() const;  // the player has entered this node before
    int StepCost() const;       // energy for the step to this node, even if it is paid
    void StoreFullHealth();
    Robots Squad(const MatchUp& match);
    bool StaysTogether(const Robots& present, const Robots& best, const MatchUp& match) const;
};
