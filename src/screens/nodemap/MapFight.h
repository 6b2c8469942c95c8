#pragma once
#include "engine/base/Event.h"
#include "progression/mapfight/MapPlace.h"

class MatchUp;

// Leads the player from a node of a map into its fight. The rules are in progression/mapfight.
class MapFight : public MapPlace {
public:
    using MapPlace::MapPlace;

    // Collects the node's reward. Returns false if this has finished the map.
    static bool Collect(MapProgress& progress, const EpisodeNode& node);
    void CollectRewards();               // collects the rewards at all nodes before the next fight
    void Approach(int fight = 0) const;  // makes this fight the player's position on the map

    // The very first fight of the game leads to `enter` without a choice of robots. For others, the page opens on which
    // the player chooses them. Returns false if there is no fight now, and tells the player if energy or robots are
    // missing.
    bool Begin(int fight, Callback<> enter);
    bool CanPayEntry() const;  // if the player has too little energy, a popup says so
    bool PayEntry() const;     // false if the player has too little energy

    enum class Outcome { Ready, NoFight, NoEnergy, NoRobots };
    // `fight`: index among the fights that the node offers.
    Outcome Prepare(int fight = 0);
    static void SetFighters(const Robots& robots);  // these robots fight instead of the proposed ones
    // Shows what the robots or the show's hosts say before the fight.
    void Introduce(bool isChosen, Callback<> then) const;
    static float ChanceByItself(const Robots& robots);  // chance from 0 to 1 to win an automatic fight
    // From this chance on, a fight counts as safe, and the player isn't asked whether to risk an automatic fight.
    static constexpr float SafeChance = 0.9f;
    // `isSure`: the player wins in any case.
    static void FightByItself(Robots robots, bool isSure = false);

private:
    static void ShowSquad();
    Robots Squad(const MatchUp& match) const;
};
