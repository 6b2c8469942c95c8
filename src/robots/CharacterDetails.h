#pragma once
#include <array>
#include <cstdint>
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

// One robot: a definition of the catalogue, an entry of the player's roster, or an opponent. The catalogue's own are
// never changed during play: whoever sets rank, level or health works on a Copy().
//
// Its stats are its own: those of this rank and level, with multiplier and overdrive. What boosts, a team and an
// opponent make of them says StatsOf, and a fight keeps it in its Contender.
class CharacterDetails : public CharacterDefinition {
public:
    CharacterDetails();
    CharacterDetails(const CharacterDetails&) = default;
    CharacterDetails& operator=(const CharacterDetails&) = delete;
    Ptr<CharacterDetails> Copy() const;

    // --- rank and level
    int m_currentRank = 0, m_currentLevel = 0, m_currentXp = 0;
    std::vector<CharacterRank> m_characterRankList;
    int MaxRank() const { return int(m_characterRankList.size()) - 1; }
    const CharacterRank* CurrentRank() const { return RankAt(m_currentRank); }
    const CharacterRank* RankAt(int rank) const;  // null when there is none

    // --- overdrive, skills, outfit
    int m_OverDriveLevel = 0;
    int m_iOwnClassODMats = 0, m_iColourlessODMats = 0;  // overdrive materials applied, of its class and of none
    int AppliedODMats() const { return m_iOwnClassODMats + m_iColourlessODMats; }
    int RoomForCores() const;  // how many more make it stronger: its copies may have done all there is to do
    int m_iCountAppliedSmashSkill = 0, m_iCountAppliedStealSkill = 0, m_iCountAppliedStyleSkill = 0;
    RobotSkill Skill(eItemCategory chips) const;
    void Learn(eItemCategory chips);  // one
    // Smash chips make the first special move hit harder, style chips the second one.
    float SkillFactor(CharacterState move) const;
    // Steal chips: so much of the signature's damage comes back as health.
    float StolenShare(CharacterState move) const;
    eCharOutFitIDs m_eAppliedOutFit{};

    // --- the stats of this rank and level
    float m_Health = 0;  // when it is whole and no boost runs
    float m_Damage = 0;
    float m_CharRating = 0;
    float m_CritPercent = 0, m_CritDamage = 0, m_BlockPrevent = 0, m_HealthRegen = 0, m_EnergyGain = 0;
    RobotStats OwnStats() const;
    bool IsPlayers() const { return isOwned_; }  // the player's boosts are for it
    float m_statMultiplier = 1;
    eOpponentOverride m_StatOverride{};
    float m_OverrideHealth = 0, m_OverrideDamage = 0;
    bool StatOverrideValid() const;
    bool HealthOverride() const;
    bool DamageOverride() const;

    // --- the health that it carries from fight to fight. Live events, an alliance's events and its wars have their
    // own: what happens to it there stays there. Without a mode it is the one that counts where the player is now.
    float HealthFactor(eGameMode mode) const { return float(healthFactors_[HealthOf(mode)]); }
    float HealthFactor() const;  // above 0: fit to fight
    void SetHealthFactor(float factor, eGameMode mode);
    float FullHealth() const { return StatsOf(*this).health; }
    float CurrentHealth() const;
    void SetCurrentHealth(float health);
    void MakeWhole() { healthFactors_.fill(1); }  // everywhere
    static bool HasOwnHealth(eGameMode mode) { return HealthOf(mode) > 0; }
    bool IsHurt() const { return CurrentHealth() + 1 <= FullHealth(); }  // not by parts of a point
    bool IsHurtElsewhere() const;                                        // by what doesn't count here
    bool IsFit() const { return HealthFactor() >= 0.25f; }               // not too badly hurt to be sent
    // In points as every page and the ring write it. A part of one counts as one: who stands has more than 0.
    static int WholeHealth(double health);
    int HealthLeft(float full) const;  // in whole points, as it is shown
    eGameMode m_ActiveMode{};          // the mode that has engaged it

    eSP_LEVEL m_eSpecialUnlockLevel{};
    int m_aiDifficultyArc = 0;  // of an opponent: an eAIDifficultyArc

    // --- abilities
    bool m_hasAbilities = true;  // none: it only strikes, for tests and tools
    struct TaughtAbility {
        Ptr<DynamicAbilityGroup> ability;
        bool isByNode = false;  // else by the whole episode
    };
    std::vector<TaughtAbility> m_taughtAbilities;  // by the place where it waits
    void AddDynamicAbility(const Ptr<DynamicAbilityGroup>& group, bool isNodeAbility);

    // --- what it looks like
    SquadInfo Info() const { return {m_eNames, m_characterRarity, m_eAppliedOutFit}; }
    std::string Look() const;  // what its body is built from: "k7r+gala"
    std::string GetCharacterIcon() const;
    // Pictures by their names below "03_UI_Assets/TexturesUI/Characters/".
    std::string GetCharacterTexture() const { return GetCharacterIcon(); }
    static constexpr std::string_view ColorHTMLOverDriveText = "[00D9FF]";

    // --- stats
    void InitCharacterDetails(bool isOwned);
    void CalculateCharStatsForCurrentRankLevel();
    float RatingAt(int rank, int level) const;          // of a robot without boosts and team
    std::pair<int, int> NearestTo(float rating) const;  // the rank and level that come nearest
    // Ratings rise faster than what they stand for: twice the rating is 1.57 times the health, damage and all else.
    static float StatFactor(float ratingFactor);
    void InitCharacterDetailsForRankAndLevel(int rank, int level, float multiplier, int overdriveLevel = 0);
    void InitCharacterDetailsForRankAndLevel(int rank, int level, float health, float damage,
                                             eOpponentOverride override, float multiplier);
    void InitCharacterDetailsForExactRankAndLevel(int rank, int level, float multiplier, int overdriveLevel = 0);
    void InitCharacterDetailsForMaxRankAndLevel();
    void CalculateStatMultipliedRankAndLevel(float multiplier);
    eSP_LEVEL GetSPMaxLevel() const;

    // --- classes and teams. Lists may hold empty places.
    using Team = std::vector<Ptr<CharacterDetails>>;
    static int checkClassBonus(eCharacterColors player, eCharacterColors opponent);
    // Of two robots that look the same nobody could tell whose is whose: the other side's wears something else,
    // wherever both are shown.
    static void TellApart(const Team& others, const Team& own);
    static float GetTeamRating(const Team& robots, const Team& mates, eGameMode mode);  // as strong as these make them
    static float GetTeamRatingOpponent(const Team& team);
    static float getRarityLerpSynergyValue(eRarity rarity);

    // --- upgrades
    bool IsMaxedOut() const;
    bool IsRankUpAvailable() const;
    void BeginRank();            // `SquadUpgrade` is how the player's own get there
    void AddExperience(int xp);  // what is left over at the last level is lost
    int GetRequiredXPToLevelFromCurrent(int level) const;
    struct Projected {  // where an upgrade leads, and how strong it is there, without boosts
        int rank = 0, level = 0, xp = 0;
        float rating = 0, health = 0, damage = 0;
    };
    Projected ProjectedUpgradeRank() const;
    Projected ProjectedUpgradeLevel(int xp) const;  // 0: as it is

private:
    bool HasLevelsLeft() const;
    Projected At(int rank, int level, int xp) const;
    float LevelFactor(int rank, int level) const;
    float GrowthFactor() const;
    void ComputeStats();

    static std::size_t HealthOf(eGameMode mode);

    std::array<double, 4> healthFactors_{1, 1, 1, 1};
    bool isOwned_ = false;
};
