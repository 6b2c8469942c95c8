// Compares what the player sees before a fight with the result: the ratings, the needle of the match-up meter, how
// often AUTO wins, and how often a simulated player of middling skill wins. The opponents come from the story, from
// tours and from live events, and grow with the player. For tuning m_AutoFightConstants.
//   auto_lab [fights] [jobs] [list]
// "list" prints each fight instead: stars of the player's robot, difficulty, its rating divided by the opponent's,
// needle, AUTO's chance, and whether the simulated player won.
#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "Jobs.h"
#include "core/CharacterTypes.h"
#include "core/MatchTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/fighter/Contender.h"
#include "fight/match/AutoFight.h"
#include "fight/match/FightHands.h"
#include "progression/EpisodeData.h"
#include "progression/MatchUp.h"
#include "progression/OpponentData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr std::array Maps = {"Season1_3",
                             "Season2_2",
                             "Season3_2",
                             "RustBelt2_2",
                             "Pit1_4",
                             "Pit3_2",
                             "Grid2_3",
                             "Grid4_1",
                             "Harbour2_5",
                             "Harbour4_2",
                             "Event_Run",
                             "Event_Class_Hitech",
                             "Event_Show_Legends",
                             "Event_Weekend_Tower",
                             "Event_Class_Scrapyard"};
constexpr eRarity Rarities[] = {eRarity::STAR_1, eRarity::STAR_2, eRarity::STAR_3, eRarity::STAR_4, eRarity::STAR_5};
constexpr int Stars = std::size(Rarities);
constexpr float Least = 0.55f, Most = 1.75f;  // limits for the rating of the player's robot, divided by the opponent's

struct Report {
    int stars = 0, difficulty = 0;
    float share = 0, needle = 0, chance = 0;
    bool byPerson = false;
};

Ptr<CharacterDetails> RobotOf(engine::Random& draw, int stars) {
    std::vector<Ptr<CharacterDetails>> fitting;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == Rarities[stars - 1]) fitting.push_back(robot);
    auto robot = draw.Pick(fitting)->Copy();
    int rank = draw.Range(0, robot->MaxRank() + 1);
    robot->InitCharacterDetailsForExactRankAndLevel(rank, draw.Range(0, robot->RankAt(rank)->MaxLevel() + 1), 1, 0);
    robot->SetCurrentHealth(robot->m_Health);
    return robot;
}

// A random opponent from a map, for a player whose third best robot has this rating. Null if the node has no ordinary
// fight of one against one.
Ptr<OpponentData> SomeOpponent(engine::Random& draw, float rating) {
    Ptr<EpisodeData> map = EpisodeData::FromAsset(draw.Pick(Maps));
    const EpisodeDifficulty& difficulty = draw.Pick(map->m_difficulty);
    if (difficulty.Nodes.empty()) return {};
    const EpisodeNode& node = *draw.Pick(difficulty.Nodes);
    if (!node.HasFight() || node.m_nodeFightList.empty()) return {};
    const auto& opponents = node.m_nodeFightList[0]->m_opponentList;
    if (opponents.size() != 1 || opponents[0]->m_overrideType != eOpponentOverride::NONE) return {};
    float growth = difficulty.GrowthAfter(rating, difficulty.GetTargetDifficulty(eDifficulty(difficulty.m_id)));
    opponents[0]->m_scaledStatMultiplier = opponents[0]->m_statMultiplier * std::max(1.0f, growth);
    opponents[0]->InitDetails();
    return opponents[0];
}

float NeedleOf(const Ptr<CharacterDetails>& mine, const Ptr<CharacterDetails>& theirs) {
    Ptr<CharacterDetails> sides[] = {mine->Copy(), theirs->Copy()};
    sides[0]->m_CharRating = Contender::Against(mine, *theirs)->rating;
    sides[1]->m_CharRating = Contender::Against(theirs, *mine)->rating;
    return MatchUp::GetMeterValue_Tag({sides[0]}, {sides[1]});
}

Report Play(int number) {
    engine::Random draw(unsigned(number + 1));
    Report report{.stars = number % Stars + 1};
    auto mine = RobotOf(draw, report.stars);
    Ptr<OpponentData> opponent;
    while (!opponent || report.share < Least || report.share >= Most)
        if ((opponent = SomeOpponent(draw, mine->m_CharRating * draw.Range(0.9f, 1.1f))))
            report.share = mine->m_CharRating / opponent->m_characterDetails->m_CharRating;
    auto theirs = opponent->m_characterDetails;
    report.difficulty = opponent->m_aiDifficulty;
    report.needle = NeedleOf(mine, theirs);
    report.chance = AutoFight::Chance({mine}, {theirs}, float(report.difficulty));
    unsigned seed = unsigned(number) * 2 + 1;
    Random::Game.Seed(seed);
    FightSetup setup;
    setup.aiDifficulty = report.difficulty, setup.aiSeed = seed;
    HeadlessFight fight({Contender::Against(mine, *theirs)}, {Contender::Against(theirs, *mine)}, setup,
                        FightHands::Human(seed, 0.5f));
    report.byPerson = fight.Run(600) && fight.PlayerWon();
    return report;
}

void Print(const std::vector<Report>& reports) {
    fmt::print("rating  fights  needle  AUTO wins, a person wins: 1 star to {}, and all\n", Stars);
    for (float from = Least; from < Most - 0.05f; from += 0.1f) {
        fmt::print("{:6.1f}", from + 0.05f);
        std::string row;
        int fights = 0;
        float needle = 0;
        for (int stars = 1; stars <= Stars + 1; ++stars) {
            int count = 0, byPerson = 0;
            float byItself = 0;
            for (const Report& r : reports) {
                if (r.share < from || r.share >= from + 0.1f || (stars <= Stars && r.stars != stars)) continue;
                ++count, byItself += r.chance, byPerson += r.byPerson;
                if (stars > Stars) ++fights, needle += r.needle;
            }
            row += count ? fmt::format("  {:3.0f}% {:3}%", 100 * byItself / float(count), 100 * byPerson / count)
                         : "     -    -";
        }
        fmt::print("{:8}{:8.2f}{}\n", fights, needle / float(std::max(fights, 1)), row);
    }
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    auto number = [&](int index, int usual) { return count > index ? ParseInt(arguments[index], usual) : usual; };
    auto reports = PlayInJobs<Report>(number(1, 2000), number(2, 2), Play);
    if (count <= 3) return Print(reports), 0;
    for (const Report& r : reports)
        fmt::print("{} {} {:.3f} {:.3f} {:.3f} {:d}\n", r.stars, r.difficulty, r.share, r.needle, r.chance, r.byPerson);
}
