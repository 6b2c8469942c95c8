// Lets a player of middling skill fight the opponents of a map, of a live event or of the story, and prints how often
// he wins and how much of its health the winner has left, he or his opponent: event_lab MAP RATING [fights] [jobs]
// RATING is that of the player's robot, once of the class that beats the opponent's and once of the one it beats;
// several with commas between them are for the difficulties in turn.
#include <fmt/format.h>
#include <sys/wait.h>
#include <unistd.h>

#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/FightSetup.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "progression/EpisodeData.h"
#include "progression/OpponentData.h"

namespace {

using Class = eCharacterColors;

// Each class beats the next one, and the last the first.
Class Beside(Class color, int step) { return Class(1 + (Number(color) - 1 + step + 6) % 6); }

Ptr<CharacterDetails> PlayersRobot(Class color, float rating, engine::Random& draw) {
    std::vector<OpponentData> fitting;
    for (const auto& robot : CharMasterCollection::Instance().m_CharCollection) {
        if (robot->m_characterColors != color) continue;
        OpponentData candidate;
        candidate.m_eName = robot->m_eNames, candidate.m_eRarityType = robot->m_characterRarity;
        if (robot->m_characterRarity > eRarity::STAR_4) continue;
        candidate.MatchRating(rating);
        if (std::abs(candidate.m_characterDetails->m_CharRating / rating - 1) < 0.08f) fitting.push_back(candidate);
    }
    return fitting.empty() ? nullptr : draw.Pick(fitting).MakeDetails();
}

struct Report {
    int won = 0, fights = 0;
    float left = 0, kept = 0;  // of the opponents that won, of the player's robots that did
};

Report Play(const OpponentData& opponent, int step, float rating, int from, int fights, int jobs) {
    Report report;
    for (int i = from; i < fights; i += jobs) {
        engine::Random draw(unsigned(i + 1));
        Random::Game.Seed(unsigned(i + 1));
        FightSetup setup;
        setup.aiDifficulty = opponent.m_aiDifficulty, setup.aiSeed = unsigned(i) * 2;
        Ptr<CharacterDetails> theirs = opponent.m_characterDetails->Copy();
        theirs->SetCurrentHealth(theirs->m_Health);
        Ptr<CharacterDetails> mine = PlayersRobot(Beside(theirs->m_characterColors, step), rating, draw);
        if (!mine) continue;
        CharacterDetails::CalculatePlayerClassBonusStat_1v1({mine}, theirs);
        CharacterDetails::CalculateOpponentClassBonusStat_1v1(theirs, mine);
        HeadlessFight fight({mine}, {theirs}, setup, FightHands::Human(unsigned(i), 0.5f));
        float left = 1, kept = 1;
        fight.onStep = [&] {
            auto read = [](ZELTTagTeam* team, float& health) {
                if (team && !team->PlayerList().empty()) health = team->PlayerList()[0]->HealthMgr()->FactorHealth();
            };
            read(Fight::Current().teams.OpponentTagTeam(), left), read(Fight::Current().teams.PlayerTagTeam(), kept);
        };
        ++report.fights;
        if (fight.Run(600) && fight.PlayerWon()) ++report.won, report.kept += kept;
        else report.left += left;
    }
    return report;
}

Report PlayInJobs(const OpponentData& opponent, int step, float rating, int fights, int jobs) {
    std::vector<int> pipes;
    for (int job = 0; job < jobs; ++job) {
        int ends[2];
        if (pipe(ends)) std::abort();
        if (fork() == 0) {
            Report report = Play(opponent, step, rating, job, fights, jobs);
            _exit(write(ends[1], &report, sizeof report) == sizeof report ? 0 : 1);
        }
        close(ends[1]);
        pipes.push_back(ends[0]);
    }
    Report all;
    for (int end : pipes) {
        Report report;
        if (read(end, &report, sizeof report) == sizeof report)
            all.won += report.won, all.fights += report.fights, all.left += report.left, all.kept += report.kept;
        close(end);
    }
    while (wait(nullptr) > 0) {
    }
    return all;
}

}  // namespace

int main(int count, char** arguments) {
    if (count < 3) return fmt::print("event_lab MAP RATING [fights] [jobs]\n"), 1;
    std::vector<std::string> ratings = Split(arguments[2], ',');
    int fights = count > 3 ? ParseInt(arguments[3]) : 20, jobs = count > 4 ? ParseInt(arguments[4]) : 3;
    Ptr<EpisodeData> map = EpisodeData::FromAsset(arguments[1]);
    if (!map) return fmt::print("there is no map {}\n", arguments[1]), 1;
    for (const EpisodeDifficulty& difficulty : map->m_difficulty)
        for (const auto& node : difficulty.Nodes) {
            Ptr<OpponentData> opponent = node->GetOpponent(0, 0);
            if (!opponent) continue;
            opponent->InitDetails();
            float rating = ParseFloat(ratings[std::min(std::size_t(difficulty.m_id), ratings.size() - 1)]);
            fmt::print("{} {:<12} {:5.0f}", difficulty.m_id, NameOf(opponent->m_eName),
                       opponent->m_characterDetails->m_CharRating);
            for (int step : {-1, 1}) {
                Report report = PlayInJobs(*opponent, step, rating, fights, jobs);
                int lost = report.fights - report.won;
                fmt::print("  {} class: {:3.0f}% won with {:3.0f}%, lost to {:3.0f}%", step < 0 ? "right" : "wrong",
                           report.fights ? 100.0 * report.won / report.fights : 0,
                           report.won ? 100 * report.kept / float(report.won) : 0,
                           lost ? 100 * report.left / float(lost) : 0);
            }
            fmt::print("\n");
        }
}
