#include "fight/match/Fight.h"

#include "fight/FightTypes.h"

Fight& Fight::Current() {
    static Fight* fight = new Fight;
    return *fight;
}

void Fight::Prepare(const FightSetup& setup, const Robots& player, const Robots& opponent) {
    Fight& fight = Current();
    fight.setup = setup;
    fight.rounds = FightDataCollection::Current()->StartFight(setup.matchType);
    fight.teams.InitPlayerTagTeam(player);
    fight.teams.InitOpponentTagTeam(opponent);
}

bool Fight::IsDecidedBy(eRobotType winner) const {
    return !rounds.IsBestOfNRoundMatch() || rounds.checkBestOfNWinlooseCondition(winner) != eRobotType::NONE;
}
