#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "characters/CharacterDefinition.h"
#include "characters/CharacterFactors.h"
#include "characters/CharacterRank.h"
#include "characters/RobotSkill.h"
#include "characters/SquadInfo.h"
#include "engine/base/OrderedMap.h"

class AbilityBase;
class BoostBase;
class DynamicAbilityGroup;
class EnhancementData;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eEnhancementType : int;
enum class eGameMode : int;
enum class eItemCategory : int;
enum class eOpponentOverride : int;
enum class eSP_LEVEL : int;

// The abilities of one robot in a fight. They know their robot, so a copy starts without any.
struct CharacterLiveAbilities {
    OrderedMap<eCharacterAbility, Ptr<AbilityBase>> m_MyAbilities, m_MySigMoveAbilities;
    Ptr<AbilityBase> m_StunAbility, m_TauntAbility;

    CharacterLiveAbilities() = default;
    CharacterLiveAbilities(const CharacterLiveAbilities&) {}
};

// One robot: a definition of the catalogue, an entry of the player's roster, or an opponent. The catalogue's own are
// never changed during play: whoever sets rank, level, health or abilities works on a Copy().
//
// A stat comes about in four stages: its range at this rank and level with multiplier and overdrive, then the active
// boosts, then the team's synergies, then the class bonus. Each stage reads the one before and can be run again.
class CharacterDetails : public CharacterDefinition,
                         public CharacterLiveAbilities,
                         public CharacterEnhancements,
                         public CharacterSynergyFactors,
                         public CharacterFightStats {
public:
    CharacterDetails();
    CharacterDetails(const CharacterDetails&) = default;  // a copy has no live abilities yet
    CharacterDetails& operator=(const CharacterDetails&) = delete;
    Ptr<CharacterDetails> Copy() const;  // abilities made anew where this one has them

    // --- rank and level
    int m_currentRank = 0, m_currentLevel = 0, m_currentXp = 0;
    std::vector<CharacterRank> m_characterRankList;
    int m_projectedRank = 0, m_projectedLevel = 0, m_projectedXp = 0;
    int ProjectedLevelUpCost = 0;
    int MaxRank() const { return int(m_characterRankList.size()) - 1; }
    const CharacterRank* CurrentRank() const { return RankAt(m_currentRank); }
    const CharacterRank* RankAt(int rank) const;  // null when there is none

    // --- overdrive, skills, outfit
    int m_OverDriveLevel = 0;
    int m_iOwnClassODMats = 0, m_iColourlessODMats = 0;  // overdrive materials applied, of its class and of none
    int AppliedODMats() const { return m_iOwnClassODMats + m_iColourlessODMats; }
    int m_iCountAppliedSmashSkill = 0, m_iCountAppliedStealSkill = 0, m_iCountAppliedStyleSkill = 0;
    RobotSkill Skill(eItemCategory chips) const;
    void Learn(eItemCategory chips);  // one
    // Smash chips make the first special move hit harder, style chips the second one.
    float SkillFactor(CharacterState move) const;
    // Steal chips: so much of the signature's damage comes back as health.
    float StolenShare(CharacterState move) const;
    eCharOutFitIDs m_eAppliedOutFit{};

    // --- the stats of this rank and level, boosts included
    float m_Health = 0;  // full health
    float m_Damage = 0;
    float m_CharRating = 0;
    float m_CritPercent = 0, m_CritDamage = 0, m_BlockPrevent = 0, m_HealthRegen = 0, m_EnergyGain = 0;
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
    float CurrentHealth() const;
    void SetCurrentHealth(float health);
    void MakeWhole() { healthFactors_.fill(1); }  // everywhere
    static bool HasOwnHealth(eGameMode mode) { return HealthOf(mode) > 0; }
    bool IsHurt() const { return CurrentHealth() + 1 <= m_Health; }  // not by parts of a point
    bool IsFit() const { return HealthFactor() >= 0.25f; }           // not too badly hurt to be sent
    static int WholeHealth(double health);  // in points as every page and the ring write it: alive is not 0
    int HealthLeft(float full) const;       // in whole points, as it is shown
    eGameMode m_ActiveMode{};               // the mode that has engaged it

    // --- with the synergies of its team
    float m_CharRatingSynergy = 0, m_HealthSynergy = 0, m_DamageSynergy = 0;
    float m_CritPercentSynergy = 0, m_CritDamageSynergy = 0, m_BlockPreventSynergy = 0;
    float m_HealthRegenSynergy = 0, m_EnergyGainSynergy = 0;

    int m_ClassBonus = 0;  // above 0: its class beats the opponent's
    float m_projectedRating = 0, m_projectedHealth = 0, m_projectedDamage = 0;
    eSP_LEVEL m_eSpecialUnlockLevel{};

    // --- what it looks like
    SquadInfo Info() const { return {m_eNames, m_characterRarity, m_eAppliedOutFit}; }
    std::string Look() const;  // what its body is built from: "k7r+gala"
    std::string GetCharacterIcon(bool unused = false) const;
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
    void ApplyBoostsOnStat_RoundBased(const Ptr<BoostBase>& boost);
    void RemoveBoostsOnStat_RoundBased();

    // --- class bonus and teams. Lists may hold empty places.
    using Team = std::vector<Ptr<CharacterDetails>>;
    static int checkClassBonus(eCharacterColors player, eCharacterColors opponent);
    static void CalculatePlayerClassBonusStat_1v1(const Team& team, const Ptr<CharacterDetails>& opponent);
    static void CalculateOpponentClassBonusStat_1v1(const Ptr<CharacterDetails>& opponent,
                                                    const Ptr<CharacterDetails>& player);
    // Of two robots that look the same nobody could tell whose is whose: the other side's wears something else,
    // wherever both are shown.
    static void TellApart(const Team& others, const Team& own);
    static float GetTeamRating(const Team& team);
    static float GetTeamRatingOpponent(const Team& team);
    static void ComputeTotalStatsFromSynergies(const Team& team);
    static void ComputeTotalStatsFromSynergies(const Team& team, eGameMode mode);
    void UpdateMySynergies(const Team& team, eGameMode mode);
    static float getRarityLerpSynergyValue(eRarity rarity);
    void ResetClassBonus();
    void ResetEnhancements() { static_cast<CharacterEnhancements&>(*this) = {}; }

    // --- upgrades
    bool IsMaxedOut() const;
    bool IsRankUpAvailable(bool materials = false) const;
    bool IsRankUpConditionSatisfied() const;
    bool CheckCharacterRankUp() const;
    bool CheckAndUpgradeCharacterRank();  // the price in cash is the screen's to take
    void UpgradeLevel(int xp);
    int GetRequiredXPToLevelFromCurrent(int level) const;
    void ProjectedUpgradeRank();
    void ProjectedUpgradeLevel(int xp);

    // --- abilities in a fight. `playerNum`: 1 the player's side, 2 the opponent's.
    void InitializeCharAbilities();
    void RefreshCharAbilities();
    void ResetAbilities();
    void CheckForAbilityTriggers(int playerNum, eAbilityTriggerType type, bool oppSuccess, float duration = -1,
                                 bool atReverseWindow = false);
    void CheckSignatureMoveAbilityTriggerZELT(int playerNum, CharacterState move, bool atStart,
                                              bool atReverseWindow = false, float duration = -1);
    void AbilitiesUpdate(int playerNum);
    void CheckForPowerTriggerTimeInterval();
    bool getHasTimeIntervalAbility() const;
    bool getHasTimeIntervalPowerAbility() const;
    void CheckForPowerEpisodeIndex(eGameMode mode, int index);
    void CheckForPowerFightIndex(eGameMode mode, int index);
    void EnhanceAbilities(const Ptr<EnhancementData>& enhancement);
    void Face(const CharacterDetails& opponent);         // whenever it meets another: some enhancements choose
    float EnhancementOfBlow(CharacterState blow) const;  // a factor of its damage
    void AdjustAbilitiesForSynergy();

    Ptr<AbilityBase> GetAbilityByKey(eCharacterAbility ability) const;
    Ptr<AbilityBase> GetSigMoveAbilityByKey(eCharacterAbility ability) const;
    Ptr<AbilityBase> GetAbilityByCategory(eAbilityCategoryType category) const;  // the first active one
    std::vector<Ptr<AbilityBase>> getActiveAbilities() const;
    std::vector<Ptr<AbilityBase>> getActiveAbilities(eAbilityCategoryType category) const;
    // What all running abilities of a kind make of the number that they raise or lower.
    float WithAbilities(eAbilityCategoryType category, float number) const;
    bool GetAbilityActive(eCharacterAbility ability) const;
    std::vector<Ptr<AbilityBase>> GetDynamicAbilities() const;
    void AddDynamicAbility(const Ptr<DynamicAbilityGroup>& group, bool isNodeAbility);

    void CancelSpecificAbility(int playerNum, eAbilityCategoryType category);
    void CancelDebuffAbilities(int playerNum);
    void CancelBuffAbilities(int playerNum);
    void CancelAllAbilitiesOnTagOut();
    void CancelDebuffAbilitiesOnTagOut();
    bool didAbilityResist(eAbilityCategoryType category, int playerNum);
    void ApplyCardAndCharDamage(float& damage, bool& applied) const;

private:
    struct StatPercents {  // what the team's synergies add
        float rating = 0, health = 0, damage = 0, critPercent = 0, critDamage = 0, block = 0, regen = 0, energy = 0;
    };

    bool HasLevelsLeft() const;
    void Project(int rank, int level, int xp);
    float LevelFactor(int rank, int level) const;
    float GrowthFactor() const;
    void ComputeStats();
    void ComputeBaseStats();
    void ApplyBoosts();
    void ApplySynergies();
    void ApplyClassBonus();
    void SetClassBonusAgainst(const CharacterDetails& opponent);
    void AddSynergy(const SynergyConfig& synergy);

    template <class Visit>
    void ForEachAbility(Visit visit) const {
        for (const auto& [id, ability] : m_MyAbilities) visit(*ability);
        for (const auto& [id, ability] : m_MySigMoveAbilities) visit(*ability);
        if (m_StunAbility) visit(*m_StunAbility);
        if (m_TauntAbility) visit(*m_TauntAbility);
    }
    template <class Test>
    bool StopAbilities(Test test);
    void EnhanceStats(eEnhancementType type, float value);
    float ClassBonusOnAbilities() const;
    float SynergyOfKind(eAbilityCategoryType category) const;
    float SynergyOfTrigger(eAbilityTriggerType trigger) const;
    void StartSignatureMoveAbilities(int playerNum, eMyButton move, bool atStart, bool atReverseWindow, float duration);

    static std::size_t HealthOf(eGameMode mode);

    std::array<double, 4> healthFactors_{1, 1, 1, 1};
    StatPercents synergyPercents_;
    bool isOwned_ = false;  // boosts count for the player's own robots only
};
