#pragma once
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "progression/FightInfo.h"

// One fight: what it is about, who fights, and how far it has come. A screen prepares it, the fight's scene plays it,
// and whoever wants to know something about it asks here. It knows no screen, no scene and nothing of the player's
// account.
class Fight {
public:
    using Robots = std::vector<Ptr<CharacterDetails>>;

    static Fight& Current();  // before the first one it has no teams
    static void Prepare(const FightSetup& setup, const Robots& player, const Robots& opponent);

    bool IsDecidedBy(eRobotType winner) const;  // once this side wins the round; always where there are no rounds

    FightSetup setup;      // as it was prepared: what the player does meanwhile changes nothing
    FightInfo rounds;      // their rules, and how they stand
    ZELTTagManager teams;  // the robots of both sides
};
