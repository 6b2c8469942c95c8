// Lets a simulated player of middling skill fight the opponents on the map of a live event or a tour, and prints how
// often the player wins at each difficulty: event_lab MAP RATING [fights] [jobs]
// RATING is the rating of the player's robots. The opponents grow with it, but never become weaker than on the map. A
// giant's damage remains, so the player has three robots against it, one after the other.
// Where a map node offers advantages, the player takes each of them in turn.
// In half of the fights the robot's class beats the opponent's, and in the other half it loses against it.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/MatchTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/Contender.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

using Class = eCharacterColors;

// The class that is `step` steps further in the circle of classes. Each class beats the next one.
Class Beside(Class color, int step) { return Class(1 + (Number(color) - 1 + step + 6) % 6); }

Ptr<CharacterDetails> PlayersRobot(Class color, float rating, engine::Random& draw) {
    std::vector<OpponentData> fitting;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_characterColors != color) continue;
        OpponentData candidate;
        candidate.m_eName = robot->m_eNames, candidate.m_eRarityType = robot->m_characterRarity;
        if (robot->m_characterRarity > eRarity::STAR_5) continue;
        candidate.MatchRating(rating);
        if (std::abs(candidate.m_characterDetails->m_CharRating / rating - 1) < 0.08f) fitting.push_back(candidate);
    }
    return fitting.empty() ? nullptr : draw.Pick(fitting).MakeDetails();
}

struct Report {
    int won = 0, fights = 0;
};

// Plays a fight. Returns the health that the opponent has left, from 0 to 1; 0 if the player has won.
float LeftAfter(const Ptr<CharacterDetails>& mine, const Ptr<CharacterDetails>& theirs, const FightSetup& setup,
                unsigned seed) {
    HeadlessFight fight({Contender::Against(mine, *theirs)}, {Contender::Against(theirs, *mine)}, setup,
                        FightHands::Human(seed, 0.5f));
    float left = 1;
    fight.onStep = [&] {
        ZELTTagTeam* team = Fight::Current().teams.OpponentTagTeam();
        if (team && !team->PlayerList().empty()) left = team->PlayerList()[0]->HealthMgr()->FactorHealth();
    };
    return fight.Run(600) && fight.PlayerWon() ? 0 : left;
}

Report Play(const OpponentData& opponent, const EpisodeNode& place, int step, float rating, int from, int fights,
            int jobs) {
    Report report;
    for (int i = from; i < fights; i += jobs) {
        engine::Random draw(unsigned(i + 1));
        Random::Game.Seed(unsigned(i + 1));
        FightSetup setup;
        setup.aiDifficulty = opponent.m_aiDifficulty, setup.aiSeed = unsigned(i) * 2;
        const auto& choices = place.m_EnhancementChoices;
        if (place.GetEnhancementValid()) setup.enhancement = Make<EnhancementData>(place.GetEnhancement());
        else if (!choices.empty()) setup.enhancement = Make<EnhancementData>(choices[std::size_t(i) % choices.size()]);
        Ptr<CharacterDetails> theirs = opponent.m_characterDetails->Copy();
        theirs->SetCurrentHealth(theirs->m_Health);
        for (const auto& ability : place.m_dynamicAbility.m_abilityGroupList)
            if (ability->m_isForOpponent) theirs->AddDynamicAbility(ability, true);
        bool isGiant = opponent.m_overridenHealth > 1.9f * opponent.MakeDetails()->m_Health;
        ++report.fights;
        for (int robots = isGiant ? 3 : 1; robots > 0; --robots) {
            Ptr<CharacterDetails> mine = PlayersRobot(Beside(theirs->m_characterColors, step), rating, draw);
            if (!mine) break;
            float left = LeftAfter(mine, theirs, setup, unsigned(3 * i + robots));
            theirs->SetCurrentHealth(theirs->m_Health * left);
            if (left > 0) continue;
            ++report.won;
            break;
        }
    }
    return report;
}

Report PlayInJobs(const OpponentData& opponent, const EpisodeNode& place, int step, float rating, int fights,
                  int jobs) {
    std::vector<int> pipes;
    for (int job = 0; job < jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            Report report = Play(opponent, place, step, rating, job, fights, jobs);
            _exit(write(ends[1], &report, sizeof report) == sizeof report ? 0 : 1);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    Report all;
    for (int end : pipes) {
        Report report;
        if (read(end, &report, sizeof report) == sizeof report) all.won += report.won, all.fights += report.fights;
        close(end);
    }
    while (wait(nullptr) > 0) {
    }
    return all;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return fmt::print("event_lab MAP RATING [fights] [jobs]\n"), 1;
    float rating = ParseFloat(arguments[2]);
    int fights = count > 3 ? ParseInt(arguments[3]) : 20, jobs = count > 4 ? ParseInt(arguments[4]) : 2;
    Ptr<EpisodeData> map = EpisodeData::FromAsset(arguments[1]);
    if (!map) return fmt::print("there is no map {}\n", arguments[1]), 1;
    for (const EpisodeDifficulty& difficulty : map->m_difficulty) {
        eDifficulty target = difficulty.GetTargetDifficulty(eDifficulty(difficulty.m_id));
        float growth = std::max(1.0f, difficulty.GrowthAfter(rating, target)), strongest = 0;
        Report all;
        for (const auto& node : difficulty.Nodes) {
            Ptr<OpponentData> opponent = node->GetOpponent(0, 0);
            if (!opponent) continue;
            opponent->m_scaledStatMultiplier = opponent->m_statMultiplier * growth;
            opponent->InitDetails();
            strongest = std::max(strongest, opponent->m_characterDetails->m_CharRating);
            for (int step : {-1, 1}) {
                Report report = PlayInJobs(*opponent, *node, step, rating, fights, jobs);
                all.won += report.won, all.fights += report.fights;
            }
        }
        if (all.fights)
            fmt::print("{:<22} {:<7} {:3.0f}% of {} fights won, strongest opponent {:.0f}\n", arguments[1],
                       NameOf(target), 100.0 * all.won / all.fights, all.fights, strongest);
        std::fflush(stdout);
    }
}
