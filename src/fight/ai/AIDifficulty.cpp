#include "fight/ai/AIDifficulty.h"

#include <algorithm>
#include <cmath>

#include "config/EPISODE_AI_CONFIG.h"
#include "core/CharacterTypes.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "fight/fighter/Contender.h"
#include "robots/CharacterDetails.h"

namespace {

// The position of a value between `min` and `max`, from 0 to 1. 0 if the range is empty.
float Share(float value, float min, float max) {
    return max <= min ? 0 : std::clamp((value - min) / (max - min), 0.0f, 1.0f);
}

float StarValue(const EPISODE_AI_CONFIG& c, eRarity rarity) {
    const float values[] = {c.CharStar1Diff,    c.CharStar2Diff, c.CharStar3Diff, c.CharStar4Diff,
                            c.CharStarHeroDiff, c.CharStar5Diff, c.CharStar6Diff, c.CharRisingStarDiff};
    std::size_t index = std::size_t(rarity);
    return index < std::size(values) ? values[index] : 0;
}

int Percentage(float value) { return int(std::clamp(value, 0.0f, 100.0f)); }

struct NewWeights {
    float winRate, streak, winLoss;
    int maxStreak, maxWinLossDiff;
    float xpLevel, ratingDiff, oppRating, difficulty, starDiff, starRating, random;
};
#define NEW_WEIGHTS(Mode)                                                                                  \
    NewWeights {                                                                                           \
        c.Mode##NewWinRateWeight, c.Mode##NewStreakWeight, c.Mode##NewWinLossWeight, c.Mode##NewMaxStreak, \
            c.Mode##NewMaxWinLossDiff, c.Mode##NewXpLevelWeight, c.Mode##NewRatingDiffWeight,              \
            c.Mode##NewOppRatingWeight, c.Mode##NewDifficultyWeight, c.Mode##NewStarDiffWeight,            \
            c.Mode##NewStarRatingWeight, c.Mode##NewAIRandomWeight                                         \
    }

NewWeights NewWeightsOf(const EPISODE_AI_CONFIG& c, eGameMode mode) {
    switch (mode) {
        case eGameMode::STORY_MODE:
            return NEW_WEIGHTS(Story);
        case eGameMode::PVE_EVENT:
            return NEW_WEIGHTS(Event);
        case eGameMode::PVP_EVENT:
            return NEW_WEIGHTS(Versus);
        case eGameMode::PVP_RIVAL:
            return NEW_WEIGHTS(Rivals);
        case eGameMode::ALLIANCE_EVENT:
            return NEW_WEIGHTS(AllianceEvent);
        case eGameMode::ALLIANCE_RIVAL:
            return NEW_WEIGHTS(AllianceRivals);
        default: {
            NewWeights weights = NEW_WEIGHTS(Versus);
            weights.winRate = weights.streak = weights.winLoss = 0;
            weights.maxStreak = weights.maxWinLossDiff = 0;
            return weights;
        }
    }
}

struct OldWeights {
    float streak = 0, xpLevel = 0, ratingDiff = 0, oppRating = 0, starRating = 0, difficulty = 0, classBonus = 0,
          setDifficulty = 0, random = 0;
    int minStreak = 0, maxStreak = 0, minRatingDiff = 0, maxRatingDiff = 0;
};
#define OLD_WEIGHTS(Mode)                                                                                          \
    OldWeights {                                                                                                   \
        c.Mode##WinLossStreakWeight, c.Mode##XpLevelWeight, c.Mode##RatingDiffWeight, c.Mode##OppRatingWeight,     \
            c.Mode##StarRatingWeight, c.Mode##DifficultyWeight, c.Mode##ClassBonusWeight, c.Mode##AIDiffSetWeight, \
            c.Mode##AIRandomWeight, c.Mode##MinWinLossStreak, c.Mode##MaxWinLossStreak, c.Mode##CharRatingDiffMin, \
            c.Mode##CharRatingDiffMax                                                                              \
    }

void AddGiven(float& total, const AIDifficulty& now, const OldWeights& w, float aiSetDiff) {
    total += w.difficulty * float(now.storyDifficultyIndex) / 2;
    total += w.classBonus * float(1 + now.classBonus) / 2;
    total += aiSetDiff / 100 * w.setDifficulty;
}

OldWeights OldWeightsOf(const EPISODE_AI_CONFIG& c, eGameMode mode) {
    switch (mode) {
        case eGameMode::STORY_MODE:
            return OLD_WEIGHTS();
        case eGameMode::PVE_EVENT:
            return OLD_WEIGHTS(Event);
        case eGameMode::PVP_EVENT:
            return OLD_WEIGHTS(Versus);
        case eGameMode::PVP_RIVAL:
            return OLD_WEIGHTS(Rivals);
        case eGameMode::ALLIANCE_RIVAL:
            return OLD_WEIGHTS(Alliance);
        default:  // for alliance maps and other modes, only the difficulty that was set for the opponent counts
            return {.setDifficulty = 1};
    }
}

}  // namespace

int AIDifficulty::Weighted(const EPISODE_AI_CONFIG& c, float aiSetDiff) const {
    float adjust = float(c.AIDifficultyAdjustRating);
    if (aiSetDiff > 0 && aiSetDiff < 100) {
        Log::Debug("AI", "difficulty {} is set", aiSetDiff);
        return int(std::floor(adjust + aiSetDiff));
    }
    NewWeights w = NewWeightsOf(c, mode);

    int lead = winStreak - losingStreak;
    float streak = winStreak + losingStreak > w.maxStreak ? (lead < 0 ? -1.0f : 1.0f)
                   : w.maxStreak > 0                      ? float(lead) / float(w.maxStreak)
                                                          : 0;
    float winLoss = float(adjustedWinLoseCount) / float(w.maxWinLossDiff ? w.maxWinLossDiff : 10);
    float winRate = streak * w.streak + winLoss * w.winLoss;

    float weaker = std::min(opponentRating, playerRating);
    // The rating difference counts less for weak robots. The factor grows steadily from 0, so that two similar pairs of
    // robots get nearly the same difficulty.
    float ramp = Share(opponentRating + playerRating, float(c.MinCombinedRating), float(c.MaxCombinedRating));
    float ratingDiff = weaker > 0 ? std::clamp((opponentRating - playerRating) / weaker * ramp, -1.0f, 1.0f) : 0;
    float oppRating = Share(opponentRating, float(c.CharRatingOppMin), float(c.CharRatingOppMax));
    float stars = StarValue(c, opponentRarity);
    float chance = float(Random::Game.Range(-100, 100)) / 100;

    float total = winRate * w.winRate + oppRating * w.oppRating + ratingDiff * w.ratingDiff;
    const float map = w.difficulty * float(std::max(0, nodeDifficulty)) / 3,
                level = w.xpLevel * Share(float(playerLevel), float(c.XPLevelMin), float(c.XPLevelMax));
    total += map + level;
    total += stars * w.starRating + (stars - StarValue(c, playerRarity)) * w.starDiff + chance * w.random;

    Log::Debug("AI", "difficulty {}: wins {}, rating {}, lead {}, stars {} and {}, chance {}, level {}, map {}",
               total * 100, winRate * w.winRate, oppRating * w.oppRating, ratingDiff * w.ratingDiff,
               stars * w.starRating, (stars - StarValue(c, playerRarity)) * w.starDiff, chance * w.random, level, map);
    return Percentage(adjust + float(int(total * 100)));
}

int AIDifficulty::Classic(const EPISODE_AI_CONFIG& c, float aiSetDiff) const {
    OldWeights w = OldWeightsOf(c, mode);
    bool countsLosses = mode == eGameMode::STORY_MODE || mode == eGameMode::PVE_EVENT;
    int streak = countsLosses && losingStreak > winStreak ? -losingStreak : winStreak;
    float advantage = opponentRating > 0 ? (opponentRating - playerRating) / opponentRating * -100 : 0;
    float range = float(w.maxRatingDiff - w.minRatingDiff);
    float ratingDiff = range > 0 ? w.ratingDiff * (1 - (float(w.maxRatingDiff) + advantage) / range) : 0;

    float total = w.streak * Share(float(streak), float(w.minStreak), float(w.maxStreak));
    total += w.xpLevel * Share(float(playerLevel), float(c.XPLevelMin), float(c.XPLevelMax));
    total += std::clamp(ratingDiff, -w.ratingDiff, w.ratingDiff);
    total += w.oppRating * Share(opponentRating, float(c.CharRatingOppMin), float(c.CharRatingOppMax));
    total += w.starRating * StarValue(c, opponentRarity);
    AddGiven(total, *this, w, aiSetDiff);
    total += Random::Game.Range(-w.random, w.random);

    Log::Debug("AI", "difficulty {}: streak {}, level {}, lead {}, rating {}, stars {} ({} was set)", total * 100,
               streak, playerLevel, ratingDiff, opponentRating, NameOf(opponentRarity), aiSetDiff);
    int percent = int(total * 100);
    if (mode == eGameMode::PVE_EVENT && aiSetDiff > 0 && hasStatOverride) percent = int(aiSetDiff);
    return Percentage(float(c.AIDifficultyAdjustRating) + float(percent));
}

int AIDifficulty::Rated(const EPISODE_AI_CONFIG& c, float aiSetDiff) const {
    OldWeights w = OldWeightsOf(c, mode);
    bool countsLosses = mode == eGameMode::STORY_MODE || mode == eGameMode::PVE_EVENT;
    bool countsWins = countsLosses || mode == eGameMode::PVP_EVENT;
    int streak = countsLosses && losingStreak > winStreak ? -losingStreak : countsWins ? winStreak : 0;
    float steps = float(w.maxStreak - w.minStreak);
    float lead = opponentRating > 0 ? std::clamp(1 - playerRating / opponentRating, 0.0f, 1.0f) * 100 : 0;

    float byStreak = steps > 0 ? w.streak * float(std::max(streak - w.minStreak, 0)) / steps : 0;
    float byLevel = w.xpLevel * Share(float(playerLevel), float(c.XPLevelMin), float(c.XPLevelMax));
    float byLead = w.ratingDiff * Share(lead, float(w.minRatingDiff), float(w.maxRatingDiff));
    float byRating = w.oppRating * Share(opponentRating, float(c.CharRatingOppMin), float(c.CharRatingOppMax));
    float byStars = opponentRarity <= eRarity::HERO ? w.starRating * StarValue(c, opponentRarity) : 0;
    float byChance = Random::Game.Range(0.0f, w.random);
    float total = byStreak + byLevel + byLead + byRating + byStars;
    const float own = total;
    AddGiven(total, *this, w, aiSetDiff);
    Log::Debug(
        "AI", "difficulty {}: streak {}, level {}, lead {}, rating {}, stars {}, chance {}, given {} ({} was set)",
        (total + byChance) * 100, byStreak, byLevel, byLead, byRating, byStars, byChance, total - own, aiSetDiff);
    return Percentage((total + byChance) * 100);
}

void AIDifficulty::SetRobots(const Contender& player, const Contender& opponent) {
    playerRating = player.rating;
    opponentRating = opponent.rating;
    playerRarity = player.robot->m_characterRarity;
    opponentRarity = opponent.robot->m_characterRarity;
    classBonus = CharacterDetails::checkClassBonus(player.robot->m_characterColors, opponent.robot->m_characterColors);
    hasStatOverride = opponent.robot->StatOverrideValid();
}

int AIDifficulty::Compute(const EPISODE_AI_CONFIG& config, float aiSetDiff) const {
    return config.UseNewAIDifficulty ? Weighted(config, aiSetDiff) : Classic(config, aiSetDiff);
}
