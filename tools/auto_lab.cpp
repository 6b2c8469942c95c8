// Compares what the player reads before a fight with who wins it: the needle, the word before a fight without him, and
// many such fights that are really played, once by the computer for him and once by a person of middling skill. For
// tuning m_AutoFightConstants.
//   auto_lab [fights] [jobs] [list]
// "list" prints each fight instead: difficulty, needle, how many times as many hits the player's robot can take as the
// opponent's, AUTO's lead, whether the computer and whether the person won.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "Jobs.h"
#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/match/AutoFight.h"
#include "fight/match/FightHands.h"
#include "progression/MatchUp.h"

namespace {

constexpr int Difficulties[] = {10, 30, 50, 70, 90};

struct Report {
    int difficulty = 0;
    float needle = 0, hits = 0, lead = 0;
    bool byItself = false, byPerson = false;  // won
};

Ptr<CharacterDetails> RobotOf(engine::Random& draw, eRarity rarity, int rank, float times) {
    std::vector<Ptr<CharacterDetails>> fitting;
    for (auto& robot : CharMasterCollection::Instance().m_CharCollection)
        if (robot->m_characterRarity == rarity) fitting.push_back(robot);
    auto robot = draw.Pick(fitting)->Copy();
    robot->InitCharacterDetailsForRankAndLevel(std::min(rank, robot->MaxRank()), 5, times);
    return robot;
}

// As before a single fight, where classes count.
float NeedleOf(const Ptr<CharacterDetails>& mine, const Ptr<CharacterDetails>& theirs) {
    Ptr<CharacterDetails> sides[] = {mine->Copy(), theirs->Copy()};
    for (auto& side : sides) side->m_CharRating = side->m_CharRatingClassBonus;
    return MatchUp::GetMeterValue_Tag({sides[0]}, {sides[1]});
}

float HitsTaken(const CharacterDetails& robot, const CharacterDetails& by) {
    return robot.CurrentHealth() / std::max(by.m_Damage, 1.0f);
}

Report Play(int number) {
    engine::Random draw(unsigned(number + 1));
    Report report;
    report.difficulty = Difficulties[std::size_t(number) % std::size(Difficulties)];
    eRarity rarity = eRarity(draw.Range(0, 4));
    int rank = draw.Range(0, 4);
    float times = std::exp(draw.Range(-0.5f, 1.0f)), wounds = draw.Chance(0.3f) ? draw.Range(0.3f, 1.0f) : 1;
    for (bool isPerson : {false, true}) {
        engine::Random pair(unsigned(number + 1));
        auto mine = RobotOf(pair, rarity, rank, times), theirs = RobotOf(pair, rarity, rank, 1);
        mine->SetCurrentHealth(mine->m_Health * wounds), theirs->SetCurrentHealth(theirs->m_Health);
        CharacterDetails::CalculatePlayerClassBonusStat_1v1({mine}, theirs);
        CharacterDetails::CalculateOpponentClassBonusStat_1v1(theirs, mine);
        report.needle = NeedleOf(mine, theirs);
        report.hits = HitsTaken(*mine, *theirs) / HitsTaken(*theirs, *mine);
        report.lead = AutoFight::Lead({mine}, {theirs}, float(report.difficulty));
        unsigned seed = unsigned(number) * 2 + 1;
        Random::Game.Seed(seed);
        FightSetup setup;
        setup.aiDifficulty = report.difficulty, setup.playerAIDifficulty = 50, setup.aiSeed = seed;
        HeadlessFight fight({mine}, {theirs}, setup, isPerson ? FightHands::Human(seed, 0.5f) : HeadlessFight::Hands());
        (isPerson ? report.byPerson : report.byItself) = fight.Run(600) && fight.PlayerWon();
    }
    return report;
}

void Print(const std::vector<Report>& reports) {
    fmt::print("difficulty  needle        fights  AUTO says yes  the computer wins  a person wins\n");
    for (int difficulty : Difficulties)
        for (int tenth = -4; tenth < 5; ++tenth) {
            int count = 0, yes = 0, byItself = 0, byPerson = 0;
            for (const Report& r : reports) {
                if (r.difficulty != difficulty || std::floor(r.needle * 10) != float(tenth)) continue;
                ++count, yes += r.lead >= 1, byItself += r.byItself, byPerson += r.byPerson;
            }
            auto percent = [&](int part) { return 100 * part / count; };
            if (count)
                fmt::print("{:10}  {:4.1f} to {:4.1f}  {:6}  {:12}%  {:16}%  {:12}%\n", difficulty, tenth / 10.0,
                           (tenth + 1) / 10.0, count, percent(yes), percent(byItself), percent(byPerson));
        }
}

}  // namespace

int main(int count, char** arguments) {
    Log::SetConsoleLevel(Log::Level::Error);
    auto number = [&](int index, int usual) { return count > index ? ParseInt(arguments[index], usual) : usual; };
    auto reports = PlayInJobs<Report>(number(1, 1000), number(2, 2), Play);
    if (count <= 3) return Print(reports), 0;
    for (const Report& r : reports)
        fmt::print("{} {:.3f} {:.3f} {:.3f} {:d} {:d}\n", r.difficulty, r.needle, r.hits, r.lead, r.byItself,
                   r.byPerson);
}
