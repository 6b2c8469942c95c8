// Lets simulated players of different skill play single versus fights for a season, with the game's own matchmaking,
// and prints how often they win. For tuning the opponents.
//   versus_lab [fights of each player] [players of each skill]
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/base/Log.h"
#include "fight/match/FightHands.h"
#include "fight/match/HeadlessFight.h"
#include "progression/OpponentData.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharMasterCollection.h"

namespace {

Ptr<CharacterDetails> OwnRobot(Random& chance) {
    for (;;) {
        auto robot = chance.Pick(CharMasterCollection::Instance().m_CharCollection)->Copy();
        if (robot->m_disableCharacter || robot->m_eNames == eCharacterNames::Platzhalter) continue;
        robot->InitCharacterDetailsForExactRankAndLevel(chance.Range(0, robot->MaxRank() + 1), 0, 1);
        return robot;
    }
}

void PlaySeason(float skill, int fights, unsigned seed) {
    Random chance(seed);
    VersusOpponents opponents(seed + 1);
    PvPStatsData stats;
    int won = 0, lateWins = 0, half = fights / 2;
    for (int i = 0; i < fights; ++i) {
        auto own = OwnRobot(chance);
        OpponentRules rules = VersusBout::SingleRules(stats);
        auto team = opponents.Make({own}, rules);
        FightSetup setup;
        setup.mode = eGameMode::PVP_EVENT;
        setup.aiDifficulty = rules.difficulty;
        setup.aiSeed = seed * 1000 + unsigned(i);
        Random::Game.Seed(setup.aiSeed);
        HeadlessFight fight({own}, {team[0]->m_characterDetails}, setup, FightHands::Human(setup.aiSeed, skill));
        bool isWon = fight.Run(1200) && fight.PlayerWon();
        won += isWon, lateWins += isWon && i >= half;
        if (isWon) stats.Win(eVersusMode::SINGLE, 100);
        else stats.Lose(eVersusMode::SINGLE);
    }
    fmt::print("skill {:.1f}  wins {:3.0f}%  later {:3.0f}%  balance {:+}\n", skill, 100.0 * won / fights,
               100.0 * lateWins / (fights - half), stats.Adj_WinLoseCount_1v1);
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** words) {
    int fights = count > 1 ? std::atoi(words[1]) : 60, players = count > 2 ? std::atoi(words[2]) : 2;
    engine::Log::SetConsoleLevel(engine::Log::Level::Error);
    for (float skill : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
        for (int player = 0; player < players; ++player)
            if (fork() == 0) {
                PlaySeason(skill, fights, unsigned(player) * 7 + unsigned(skill * 100));
                std::fflush(stdout);
                _exit(0);
            }
        while (wait(nullptr) > 0) {
        }
    }
}
