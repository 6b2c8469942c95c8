#include "fight/match/AutoFight.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "engine/base/Random.h"
#include "engine/base/Sort.h"
#include "robots/CharacterDetails.h"

namespace {

template <class Value>
float SumOf(const AutoFight::Robots& team, Value value) {
    float sum = 0;
    for (const auto& robot : team) sum += value(*robot);
    return sum;
}

// Splits the damage evenly. Damage beyond a robot's remaining health goes to the others.
void ShareDamage(AutoFight::Robots team, float damage) {
    StableSort(team, {}, [](const auto& robot) { return robot->CurrentHealth(); });
    for (std::size_t i = 0; i < team.size(); ++i) {
        float taken = std::min(damage / float(team.size() - i), team[i]->CurrentHealth());
        team[i]->SetCurrentHealth(team[i]->CurrentHealth() - taken);
        damage -= taken;
    }
}

// A factor on the hits that the player's team can take. The harder the fight, the smaller it is. `luck`: -1 to 1.
float HitsFactor(float difficulty, float luck) {
    const AUTO_FIGHT_CONSTANTS& rules = GameVariables::Instance().m_AutoFightConstants;
    float range = rules.difficultyMax - rules.difficultyMin;
    float t = range > 0 ? (difficulty - rules.difficultyMin) / range : 0;
    return std::abs(rules.hitsMin * std::pow(rules.hitsMax / rules.hitsMin, t) + rules.randomness * luck);
}

float HealthOf(const AutoFight::Robots& team) {
    return SumOf(team, [](const CharacterDetails& robot) { return robot.CurrentHealth(); });
}

// How many times all robots of the other team can hit before this team is beaten.
float HitsTaken(const AutoFight::Robots& team, const AutoFight::Robots& others) {
    return HealthOf(team) /
           SumOf(others, [](const CharacterDetails& robot) { return std::max(StatsOf(robot).damage, 1.0f); });
}

// How strong the player's team is, compared with what it needs to win. From 1 on it wins.
float LeadWith(float luck, const AutoFight::Robots& players, const AutoFight::Robots& opponents, float difficulty) {
    return HitsFactor(difficulty, luck) * HitsTaken(players, opponents) /
           std::max(HitsTaken(opponents, players), 0.001f);
}

}  // namespace

float AutoFight::Chance(const Robots& players, const Robots& opponents, float difficulty) {
    if (players.empty() || opponents.empty()) return opponents.empty() ? 1 : 0;
    float worst = LeadWith(-1, players, opponents, difficulty), best = LeadWith(1, players, opponents, difficulty);
    return std::clamp((best - 1) / std::max(best - worst, 0.001f), 0.0f, 1.0f);
}

bool AutoFight::Run(const Robots& players, const Robots& opponents, float difficulty) {
    if (players.empty() || opponents.empty()) return opponents.empty();
    float sign = Random::Game.Value() < 0.5f ? -1.0f : 1.0f;
    float lead = LeadWith(sign * Random::Game.Value(), players, opponents, difficulty);
    // The winner may have less than a point of health left, so the health doesn't tell who has won.
    bool won = lead >= 1;
    float taken = won ? HealthOf(players) / lead : HealthOf(opponents) * lead;
    ShareDamage(won ? players : opponents, taken);
    for (const auto& robot : won ? opponents : players) robot->SetCurrentHealth(0);
    return won;
}
