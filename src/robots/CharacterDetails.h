#pragma once
#include <array>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "robots/CharacterDefinition.h"
#include "robots/CharacterRank.h"
#include "robots/RobotSkill.h"
#include "robots/RobotStats.h"
#include "robots/SquadInfo.h"

class DynamicAbilityGroup;
enum class CharacterState : int;
enum class eGameMode : int;
enum class eItemCategory : int;
enum class eOpponentOverride : int;
enum class eSP_LEVEL : int;

// A robot: an entry of the catalogue, a robot of the player, or an opponent. StatsOf adds boosts, the team's synergies
// and the class bonus against the opponent to its stats.
class CharacterDetails : public CharacterDefinition {
public:
    CharacterDetails();
    CharacterDetails(const CharacterDetails&) = default;
    CharacterDetails& operator=(const CharacterDetails&) = delete;
    Ptr<CharacterDetails> Copy() const;

    int m_currentRank = 0, m_currentLevel = 0, m_currentXp = 0;
    std::vector<CharacterRank> m_characterRankList;
    int MaxRank() const { return int(m_characterRankList.size()) - 1; }
    const CharacterRank* CurrentRank() const { return RankAt(m_currentRank); }
    const CharacterRank* RankAt(int rank) const;

    int m_OverDriveLevel = 0;
    // Levels from applied overdrive materials: those of the robot's class, and those without a class.
    int m_iOwnClassODMats = 0, m_iColourlessODMats = 0;
    int AppliedODMats() const { return m_iOwnClassODMats + m_iColourlessODMats; }
    int RoomForCores() const;  // how many more levels overdrive materials can add
    int m_iCountAppliedSmashSkill = 0, m_iCountAppliedStealSkill = 0, m_iCountAppliedStyleSkill = 0;
    RobotSkill Skill(eItemCategory chips) const;
    void Learn(eItemCategory chips);
    // Smash chips raise the damage of the first special move, and style chips that of the second one.
    float SkillFactor(CharacterState move) const;
    // Steal chips turn this part of the signature move's damage into health.
    float StolenShare(CharacterState move) const;
    eCharOutFitIDs m_eAppliedOutFit{};

    float m_Health = 0;  // full health without boosts
    float m_Damage = 0;
    float m_CharRating = 0;
    float m_CritPercent = 0, m_CritDamage = 0, m_BlockPrevent = 0, m_HealthRegen = 0, m_EnergyGain = 0;
    RobotStats OwnStats() const;
    bool IsPlayers() const { return isOwned_; }  // this is the player's robot, so the player's boosts help it
    float m_statMultiplier = 1;
    eOpponentOverride m_StatOverride{};
    float m_OverrideHealth = 0, m_OverrideDamage = 0;
    bool StatOverrideValid() const;
    bool HealthOverride() const;
    bool DamageOverride() const;

    // Health between fights, as a factor of the full health. Story, live events, alliance events and alliance wars each
    // have their own.
    float HealthFactor(eGameMode mode) const { return float(healthFactors_[HealthOf(mode)]); }
    float HealthFactor() const;  // in the current game mode; above 0 if the robot still stands
    void SetHealthFactor(float factor, eGameMode mode);
    float FullHealth() const { return StatsOf(*this).health; }
    float CurrentHealth() const;
    void SetCurrentHealth(float health);
    void MakeWhole() { healthFactors_.fill(1); }
    static bool HasOwnHealth(eGameMode mode) { return HealthOf(mode) > 0; }
    bool IsHurt() const { return CurrentHealth() + 1 <= FullHealth(); }  // by at least one point
    bool IsHurtElsewhere() const;
    bool IsFit() const { return HealthFactor() >= 0.25f; }
    // Health in whole points. Rounded up, so that a robot that still stands has more than 0.
    static int WholeHealth(double health);
    int HealthLeft(float full) const;
    eGameMode m_ActiveMode{};  // the mode whose squad has the robot

    eSP_LEVEL m_eSpecialUnlockLevel{};
    int m_aiDifficultyArc = 0;  // only for opponents: an eAIDifficultyArc

    bool m_hasAbilities = true;  // off only in tests and tools
    struct TaughtAbility {
        Ptr<DynamicAbilityGroup> ability;
        bool isByNode = false;  // the ability comes from a node, not from the episode's difficulty
    };
    std::vector<TaughtAbility> m_taughtAbilities;
    void AddDynamicAbility(const Ptr<DynamicAbilityGroup>& group, bool isNodeAbility);

    SquadInfo Info() const { return {m_eNames, m_characterRarity, m_eAppliedOutFit}; }
    std::string Look() const;  // name of the robot's body: "k7r+gala"
    std::string GetCharacterIcon() const;
    // Name of a picture below "03_UI_Assets/TexturesUI/Characters/".
    std::string GetCharacterTexture() const { return GetCharacterIcon(); }
    static constexpr std::string_view ColorHTMLOverDriveText = "[00D9FF]";

    void InitCharacterDetails(bool isOwned);
    void CalculateCharStatsForCurrentRankLevel();
    float RatingAt(int rank, int level) const;          // without boosts and team
    std::pair<int, int> NearestTo(float rating) const;  // the rank and level with the nearest rating
    // Stats grow more slowly than the rating: with twice the rating, the factor for health and damage is 1.57.
    static float StatFactor(float ratingFactor);
    void InitCharacterDetailsForRankAndLevel(int rank, int level, float multiplier, int overdriveLevel = 0);
    void InitCharacterDetailsForRankAndLevel(int rank, int level, float health, float damage,
                                             eOpponentOverride override, float multiplier);
    void InitCharacterDetailsForExactRankAndLevel(int rank, int level, float multiplier, int overdriveLevel = 0);
    void InitCharacterDetailsForMaxRankAndLevel();
    void CalculateStatMultipliedRankAndLevel(float multiplier);
    eSP_LEVEL GetSPMaxLevel() const;

    // may contain null
    using Team = std::vector<Ptr<CharacterDetails>>;
    static int checkClassBonus(eCharacterColors player, eCharacterColors opponent);
    // If both sides have a robot with the same looks, the one in `others` gets another outfit if it can.
    static void TellApart(const Team& others, const Team& own);
    // The rating of `robots` as a team. `mates` are the team whose bonuses they get.
    static float GetTeamRating(const Team& robots, const Team& mates, eGameMode mode);
    static float GetTeamRatingOpponent(const Team& team);
    static float getRarityLerpSynergyValue(eRarity rarity);

    bool IsMaxedOut() const;
    bool HasLevelsLeft() const;  // the robot can still gain levels at its present rank
    bool IsRankUpAvailable() const;
    void BeginRank();
    void AddExperience(int xp);  // XP beyond the last level is lost
    int GetRequiredXPToLevelFromCurrent(int level) const;
    struct Projected {  // what the robot will be after an upgrade, without boosts
        int rank = 0, level = 0, xp = 0;
        float rating = 0, health = 0, damage = 0;
    };
    Projected ProjectedUpgradeRank() const;
    Projected ProjectedUpgradeLevel(int xp) const;  // for 0 XP, the robot's present state

private:
    Projected At(int rank, int level, int xp) const;
    float LevelFactor(int rank, int level) const;
    float GrowthFactor() const;
    void ComputeStats();

    static std::size_t HealthOf(eGameMode mode);

    std::array<double, 4> healthFactors_{1, 1, 1, 1};
    bool isOwned_ = false;
};
