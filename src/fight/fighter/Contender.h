#pragma once
#include <optional>
#include <utility>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "robots/CharacterFactors.h"
#include "robots/RobotStats.h"

class AbilityBase;
class BoostBase;
class DynamicAbilityGroup;
class EnhancementData;
enum class CharacterState : int;
enum class eAbilityCategoryType : int;
enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;
enum class eEnhancementType : int;
enum class eGameMode : int;

// A robot in one fight: its strength, which depends on its team and its opponent, and its abilities.
class Contender : public RobotStats, public CharacterEnhancements {
public:
    explicit Contender(Ptr<CharacterDetails> who);  // without team bonuses
    Contender(Ptr<CharacterDetails> who, const RobotStats& stats);
    static Ptr<Contender> Against(const Ptr<CharacterDetails>& who, const CharacterDetails& opponent);
    static std::vector<Ptr<Contender>> Alone(const RobotTeam& robots);
    Contender(const Contender&) = delete;
    Contender& operator=(const Contender&) = delete;

    const Ptr<CharacterDetails> robot;
    OrderedMap<eCharacterAbility, Ptr<AbilityBase>> m_MyAbilities, m_MySigMoveAbilities;
    Ptr<AbilityBase> m_StunAbility, m_TauntAbility;

    void ApplyBoostsOnStat_RoundBased(const BoostBase& boost);
    void RemoveBoostsOnStat_RoundBased();

    void InitializeCharAbilities();
    // `playerNum`: 1 the player's side, 2 the opponent's.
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
    void EnhanceAbilities(const Ptr<EnhancementData>& ofPlace);
    // Applies the enhancements that only count against robots such as this opponent.
    void Face(const CharacterDetails& opponent);
    float EnhancementOfBlow(CharacterState blow) const;  // factor on the damage of this attack
    void AdjustAbilitiesForSynergy();

    Ptr<AbilityBase> GetAbilityByKey(eCharacterAbility ability) const;
    Ptr<AbilityBase> GetSigMoveAbilityByKey(eCharacterAbility ability) const;
    // The first active ability of this kind; null if none is active.
    Ptr<AbilityBase> GetAbilityByCategory(eAbilityCategoryType category) const;
    std::vector<Ptr<AbilityBase>> getActiveAbilities() const;
    std::vector<Ptr<AbilityBase>> getActiveAbilities(eAbilityCategoryType category) const;
    // Applies all active abilities of a kind to a number, such as the damage of an attack.
    float WithAbilities(eAbilityCategoryType category, float number) const;
    bool GetAbilityActive(eCharacterAbility ability) const;
    std::vector<Ptr<AbilityBase>> GetDynamicAbilities() const;

    void CancelSpecificAbility(int playerNum, eAbilityCategoryType category);
    void CancelDebuffAbilities(int playerNum);
    void CancelBuffAbilities(int playerNum);
    void CancelAllAbilitiesOnTagOut();
    void CancelDebuffAbilitiesOnTagOut();
    bool didAbilityResist(eAbilityCategoryType category, int playerNum);

private:
    template <class Visit>
    void ForEachAbility(Visit visit) const {
        for (const auto& [id, ability] : m_MyAbilities) visit(*ability);
        for (const auto& [id, ability] : m_MySigMoveAbilities) visit(*ability);
        if (m_StunAbility) visit(*m_StunAbility);
        if (m_TauntAbility) visit(*m_TauntAbility);
    }
    template <class Test>
    bool StopAbilities(Test test);
    void AddDynamicAbility(const DynamicAbilityGroup& group, bool isNodeAbility);
    void EnhanceStats(const EnhancementData& enhancement);
    float SynergyOfKind(eAbilityCategoryType category) const;
    float SynergyOfTrigger(eAbilityTriggerType trigger) const;
    void StartSignatureMoveAbilities(int playerNum, bool atStart, bool atReverseWindow, float duration);

    // Enhancements that apply to certain opponents, and their factors on the damage.
    std::vector<std::pair<eEnhancementType, float>> against_;
    std::optional<RobotStats> withoutBoost_;  // set while a boost for this round is active
};
