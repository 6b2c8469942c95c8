#include "fight/match/AutoFight.h"

#include <algorithm>
#include <cmath>

#include "characters/CharacterDetails.h"
#include "config/GameVariables.h"
#include "engine/base/Random.h"

namespace {

template <class Value>
float SumOf(const AutoFight::Robots& team, Value value) {
    float sum = 0;
    for (const auto& robot : team) sum += value(*robot);
    return sum;
}

// Each takes the same share. What the weakest can't take any more falls to the others.
void ShareDamage(AutoFight::Robots team, float damage) {
    std::ranges::stable_sort(team, {}, [](const auto& robot) { return robot->CurrentHealth(); });
    for (std::size_t i = 0; i < team.size(); ++i) {
        float taken = std::min(damage / float(team.size() - i), team[i]->CurrentHealth());
        team[i]->SetCurrentHealth(team[i]->CurrentHealth() - taken);
        damage -= taken;
    }
}

// How much the player's hits count for: many times as much against easy opponents, next to nothing against the hardest.
float HitsFactor(float difficulty) {
    const AUTO_FIGHT_CONSTANTS& rules = GameVariables::Instance().m_AutoFightConstants;
    float range = rules.difficultyMax - rules.difficultyMin;
    float t = range > 0 ? (difficulty - rules.difficultyMin) / range : 0;
    float luck = Random::Game.Value() < 0.5f ? -1.0f : 1.0f;
    return std::abs(rules.hitsMin * std::pow(rules.hitsMax / rules.hitsMin, t) +
                    rules.randomness * luck * Random::Game.Value());
}

}  // namespace

AutoFight AutoFight::Run(const Robots& players, const Robots& opponents, float difficulty) {
    auto health = [](const CharacterDetails& robot) { return robot.CurrentHealth(); };
    auto damage = [](const CharacterDetails& robot) { return std::max(robot.m_Damage, 1.0f); };
    if (players.empty() || opponents.empty()) return {opponents.empty(), 0};
    float playerHealth = SumOf(players, health), opponentHealth = SumOf(opponents, health);
    // How often each side could take the other's blow.
    float playerHits = playerHealth / SumOf(opponents, damage), opponentHits = opponentHealth / SumOf(players, damage);
    float lead = HitsFactor(difficulty) * playerHits / std::max(opponentHits, 0.001f);
    bool won = lead >= 1;
    float taken = won ? playerHealth / lead : opponentHealth * lead;
    ShareDamage(won ? players : opponents, taken);
    for (const auto& robot : won ? opponents : players) robot->SetCurrentHealth(0);
    return {won, taken};
}
