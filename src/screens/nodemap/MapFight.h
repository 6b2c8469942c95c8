#pragma once
#include "engine/base/Event.h"
#include "progression/mapfight/MapPlace.h"

class MatchUp;

// Leads the player from a place on a map into its fight: the popups and pages in between. The rules are in
// progression/mapfight: the energy (EntryFee), the player's team (ProposedTeam, FreeRepair) and the opponents
// (OpponentHealth).
class MapFight : public MapPlace {
public:
    using MapPlace::MapPlace;

    // Gives the player the node's reward. Returns false if that has finished the map.
    static bool Collect(MapProgress& progress, const EpisodeNode& node);
    void CollectRewards();               // collects the rewards of nodes without a fight, up to the next fight
    void Approach(int fight = 0) const;  // makes this fight the player's position on the map

    // Starts the way to a fight. The very first fight of the game calls `enter` directly. For any other the page opens
    // on which the player chooses the robots. Returns false if there is no fight now, and tells the player if energy or
    // robots are missing.
    bool Begin(int fight, Callback<> enter);
    bool CanPayEntry() const;  // False if the player has too little energy. A popup then says so.
    bool PayEntry() const;     // pays the energy for the fight; false if the player has too little

    enum class Outcome { Ready, NoFight, NoEnergy, NoRobots };
    // Prepares both teams and the place of the fight, so that it only has to be entered. `fight` counts the fights that
    // the node offers.
    Outcome Prepare(int fight = 0);
    static void SetFighters(const Robots& robots);  // the player's robots for this fight, instead of the proposed ones
    void Introduce(bool isChosen, Callback<> then) const;  // shows what the robots or the hosts say before the fight
    static float ChanceByItself(const Robots& robots);  // chance from 0 to 1 that these robots win an automatic fight
    // From this chance on an automatic fight begins without asking the player.
    static constexpr float SafeChance = 0.9f;
    // Fights the prepared fight automatically and at once. isSure: the player wins in any case.
    static void FightByItself(Robots robots, bool isSure = false);

private:
    static void ShowSquad();
    Robots Squad(const MatchUp& match) const;
};
