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

// The fight that waits where the player stands on a map, whatever the mode: from what it costs to both teams in the
// ring.
class MapFight {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;
    MapFight();  // on the map that is played; looks, and nothing changes yet
    explicit MapFight(MapProgress* progress);
    bool IsThere() const { return node_ != nullptr; }
    FightCount Fights() const;  // on this map
    int EnergyCost() const;     // of the step to this node; nothing once the player has come here
    bool IsPaid() const;        // he has paid for it, and hasn't won there yet
    bool IsReward() const;      // it waits to be collected, without a fight
    bool IsChoice() const;      // the player takes one of two fights
    bool IsShared() const;      // members take the places of this map side by side
    bool IsParting() const { return OpenNodes().size() > 1; }  // he takes one of several ways, on the map
    bool OffersAdvantage() const;                              // he takes one before the fight, on the map
    bool IsBarred() const;                                     // none of his robots may enter: the map says why
    bool IsLeftToMap() const { return IsParting() || OffersAdvantage() || IsBarred(); }  // no shortcut passes this
    const EpisodeNode* Node() const { return node_; }
    Robots Opponents() const;  // where ways part, those of all

    bool ProposesTeam() const;  // he fights alone here, and with his own robots
    void Gather() const;        // there those who would go now become the team
    void Gather(const MatchUp& match) const;
    // In a team that the player hasn't built himself a strong robot may have made room because of its wounds, best
    // known the one that has just fought.
    Ptr<CharacterDetails> WhoIsMissing() const;
    static Ptr<CharacterDetails> WhoIsMissing(const MatchUp& match, const Robots& present);
    // Or it is in the team, and would be the one to go if it weren't for them.
    static Ptr<CharacterDetails> WhoSitsOut(const MatchUp& match, const Robots& team);
    // Since he was last told: the newest robot has joined that team, in place of another that could fight.
    struct Change {
        Ptr<CharacterDetails> comes, goes;
    };
    static Change TakeChange();
    // Of a team that the player has chosen himself somebody can't fight here, and a stronger one who could isn't in it.
    static Ptr<CharacterDetails> WhoStaysAtHome(const MatchUp& match, const Robots& present);
    static bool Collect(MapProgress& progress, const EpisodeNode& node);  // what lies there; whether he goes on from it
    void CollectRewards();                                                // of the nodes without a fight on the way
    void Approach(int fight = 0) const;  // that one comes next: its opponents are as strong as they will be in the ring

    // Goes towards a fight. A guided one is entered through the caller; of another the player says who goes, and comes
    // back from there or enters it. When he has to stay he is told why, and the answer is false.
    bool Begin(int fight, Callback<> enter);
    bool CanPayEntry() const;     // that energy; false, and a word to the player, when he has too little
    bool PayEntry();              // if he can
    static void GiveBackEntry();  // he hasn't fought, and others may do it before him; or the map has closed
    static void PaidAtDoor(const MapProgress& map, int energy);  // for all of it
    static int DueAtDoor(MapProgress& map);                      // when he leaves it, and has taken nothing there
    static void GiveBackAtDoor(MapProgress& map);
    static void GiveBackUnfought(MapProgress& map);  // both: he leaves it, or it closes

    // Too few could fight, so Bolts has repaired all: robots, and how healthy they were. The page before the fight
    // shows him at work: there they are as they were once more.
    using Healths = std::vector<std::pair<Ptr<CharacterDetails>, float>>;
    static Healths TakeRepaired();
    bool RepairsAll() const;        // before the next fight, since too few could go
    bool RepairForNextTry() const;  // the same on the map, for whoever has lost there; false when nobody needs it
    static void Exchange(Healths& healths);  // those that the robots have for these

    enum class Outcome { Ready, NoFight, NoEnergy, NoRobots };
    // Both teams and the place of the fight: what remains is to enter it. `fight`: among those that the node offers.
    Outcome Prepare(int fight = 0);
    void MeetOpponents();                                      // as healthy as they are now
    static float PatchedUp(const CharacterDetails& opponent);  // the least share of its health at the next try
    static void SetFighters(const Robots& robots);  // the player's, in place of the ones that were chosen for him
    void Introduce(bool isChosen, Callback<> then) const;  // lets those speak who have something to say
    static float ChanceByItself(const Robots& robots);     // that they win without the player, 0 to 1
    static constexpr float SafeChance = 0.9f;              // from here on they needn't ask him
    // The prepared fight, which ends at once: as the robots are, or won for sure.
    static void FightByItself(Robots robots, bool isSure = false);

protected:
    MapProgress* progress_ = nullptr;
    EpisodeNode* node_ = nullptr;

private:
    std::vector<const EpisodeNode*> OpenNodes() const;
    static void ShowSquad();
    bool IsPlayersOwn() const;  // a map of the story or of a live event
    bool IsFightKnown() const;  // who waits there
    bool HasOwnTeam() const;    // his robots fight there, and nobody else's
    bool IsTriedAgain() const;  // the player has come here before
    int StepCost() const;       // to this node, paid or not
    void KeepWhole();
    Robots Squad(const MatchUp& match);
    bool StaysTogether(const Robots& present, const Robots& best, const MatchUp& match) const;
};
