#include "month/Odds.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <sstream>

#include "Jobs.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/FightHands.h"
#include "fight/match/MatchKinds.h"
#include "fight/ring/ControlsScript.h"
#include "fight/ring/RingHands.h"
#include "fight/ring/RingMatch.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"
#include "fight/tag/ZELTTagTeam.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"

namespace {

constexpr const char* File = "tools/month/odds.txt";
constexpr std::array Skills{0.35f, 0.6f};
constexpr std::array Difficulties{0.0f, 25.0f, 50.0f, 75.0f, 100.0f};
constexpr std::array Strengths{0.3f, 0.5f, 0.7f, 0.85f, 1.0f, 1.2f, 1.5f, 2.0f, 3.0f};
constexpr std::size_t Rows = Skills.size() * 2 * Difficulties.size() * Strengths.size();

std::size_t Row(std::size_t skill, bool isRing, std::size_t difficulty, std::size_t strength) {
    return ((skill * 2 + isRing) * Difficulties.size() + difficulty) * Strengths.size() + strength;
}

// The index of the mark below the value, and the value's position between that mark and the next, from 0 to 1.
template <std::size_t N>
std::pair<std::size_t, float> Place(const std::array<float, N>& marks, float value) {
    value = std::clamp(value, marks.front(), marks.back());
    std::size_t at = 0;
    while (at + 2 < N && marks[at + 1] < value) ++at;
    return {at, (value - marks[at]) / (marks[at + 1] - marks[at])};
}

Odds::Result Between(const Odds::Result& a, const Odds::Result& b, float way) {
    return {std::lerp(a.won, b.won, way), std::lerp(a.left, b.left, way), std::lerp(a.seconds, b.seconds, way)};
}

Ptr<CharacterDetails> AnyRobot(engine::Random& draw, float strength) {
    auto robot = draw.Pick(CharMasterCollection::Instance().m_CharCollection)->Copy();
    robot->InitCharacterDetailsForRankAndLevel(1, 5, 1);
    robot->m_Health = 600 * strength, robot->m_Damage = 20 * strength;
    robot->SetCurrentHealth(robot->m_Health);
    return robot;
}

void LeadInRing(float skill, unsigned seed) {
    RingMatch* match = RingMatch::Current();
    if (match && !match->IsDecided() && !match->Player().Get<RingHands>())
        match->Player().Object().Add<RingHands>(RingHands::OfSkill(skill), seed);
}

Odds::Result Play(const Odds::Fight& about, unsigned seed) {
    Random::Game.Seed(seed);
    engine::Random draw(seed);
    FightSetup setup;
    setup.aiDifficulty = int(about.difficulty), setup.aiSeed = seed * 2;
    if (about.isRing) setup.matchType = draw.Chance(0.5f) ? eMatchType::ELIMINATION : eMatchType::SUBMISSION;
    HeadlessFight fight({AnyRobot(draw, about.strength)}, {AnyRobot(draw, 1)}, setup,
                        about.isRing ? FightHands::Nothing() : FightHands::Human(seed, about.skill));
    float left[2]{1, 1};
    fight.onStep = [&] {
        if (about.isRing) LeadInRing(about.skill, seed);
        ZELTTagTeam* teams[]{Fight::Current().teams.PlayerTagTeam(), Fight::Current().teams.OpponentTagTeam()};
        for (int side : {0, 1})
            if (teams[side] && !teams[side]->PlayerList().empty())
                left[side] = teams[side]->PlayerList()[0]->HealthMgr()->FactorHealth();
    };
    bool won = fight.Run(600) && fight.PlayerWon();
    return {float(won), left[won ? 0 : 1], fight.Seconds()};
}

Odds::Result Mean(const std::vector<Odds::Result>& fights) {
    Odds::Result mean;
    for (const Odds::Result& fight : fights)
        mean.won += fight.won, mean.left += fight.left, mean.seconds += fight.seconds;
    auto count = float(std::max<std::size_t>(1, fights.size()));
    return {mean.won / count, mean.left / count, mean.seconds / count};
}

}  // namespace

Odds::Odds() {
    std::istringstream text(Files::Read(File).Or({}));
    std::string line;
    while (std::getline(text, line)) {
        std::istringstream row(line);
        Fight fight;
        Result result;
        if (row >> fight.skill >> fight.isRing >> fight.difficulty >> fight.strength >> result.won >> result.left >>
            result.seconds)
            rows_.push_back(result);
    }
    areMeasured_ = rows_.size() == Rows;
    if (!areMeasured_) Log::Error("month", "{} has {} rows, not {}: measure them", File, rows_.size(), Rows);
    rows_.resize(Rows);
}

Odds::Result Odds::Of(const Fight& fight) const {
    auto [skill, more] = Place(Skills, fight.skill);
    auto [difficulty, harder] = Place(Difficulties, fight.difficulty);
    auto [strength, stronger] = Place(Strengths, fight.strength);
    auto at = [&, difficulty = difficulty, strength = strength](std::size_t hands, float way, float further) {
        auto row = [&](std::size_t d, std::size_t s) { return rows_[Row(hands, fight.isRing, d, s)]; };
        return Between(Between(row(difficulty, strength), row(difficulty, strength + 1), further),
                       Between(row(difficulty + 1, strength), row(difficulty + 1, strength + 1), further), way);
    };
    return Between(at(skill, harder, stronger), at(skill + 1, harder, stronger), more);
}

Odds::Result Odds::Draw(const Fight& fight, engine::Random& chance) const {
    Result result = Of(fight);
    result.won = chance.Chance(result.won);
    result.left = std::clamp(result.left * (0.4f + 1.2f * chance.Value()), 0.01f, 1.0f);
    return result;
}

bool Odds::Measure(int fights, int jobs) {
    std::string text = "skill ring difficulty strength | won, the winners' health, seconds\n";
    for (float skill : Skills)
        for (bool isRing : {false, true})
            for (float difficulty : Difficulties)
                for (float strength : Strengths) {
                    Fight about{skill, isRing, difficulty, strength};
                    Result mean =
                        Mean(PlayInJobs<Result>(fights, jobs, [&](int i) { return Play(about, unsigned(i + 1)); }));
                    text += fmt::format("{} {:d} {} {} {:.3f} {:.3f} {:.1f}\n", skill, isRing, difficulty, strength,
                                        mean.won, mean.left, mean.seconds);
                }
    return bool(Files::WriteWhole(File, text));
}
