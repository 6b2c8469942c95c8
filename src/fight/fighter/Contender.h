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
enum class eMyButton : int;

// A robot in one fight: as strong as its team and its opponent make it there, with its abilities and what the place
// does to them. Nothing of it stays behind: the robot itself only keeps its wounds.
class Contender : public RobotStats, public CharacterEnhancements {
public:
    explicit Contender(Ptr<CharacterDetails> who);  // nobody helps it
    Contender(Ptr<CharacterDetails> who, const RobotStats& stats);
    static Ptr<Contender> Against(const Ptr<CharacterDetails>& who, const CharacterDetails& opponent);  // one by one
    static std::vector<Ptr<Contender>> Alone(const RobotTeam& robots);
    Contender(const Contender&) = delete;
    Contender& operator=(const Contender&) = delete;

    const Ptr<CharacterDetails> robot;
    OrderedMap<eCharacterAbility, Ptr<AbilityBase>> m_MyAbilities, m_MySigMoveAbilities;
    Ptr<AbilityBase> m_StunAbility, m_TauntAbility;

    // --- for one round
    void ApplyBoostsOnStat_RoundBased(const BoostBase& boost);
    void RemoveBoostsOnStat_RoundBased();

    // --- abilities. `playerNum`: 1 the player's side, 2 the opponent's.
    void InitializeCharAbilities();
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
    void EnhanceAbilities(const Ptr<EnhancementData>& ofPlace);  // and what the player's boosts do besides his stats
    void Face(const CharacterDetails& opponent);                 // whenever it meets another: some enhancements choose
    float EnhancementOfBlow(CharacterState blow) const;          // a factor of its damage
    void AdjustAbilitiesForSynergy();

    Ptr<AbilityBase> GetAbilityByKey(eCharacterAbility ability) const;
    Ptr<AbilityBase> GetSigMoveAbilityByKey(eCharacterAbility ability) const;
    Ptr<AbilityBase> GetAbilityByCategory(eAbilityCategoryType category) const;  // the first active one
    std::vector<Ptr<AbilityBase>> getActiveAbilities() const;
    std::vector<Ptr<AbilityBase>> getActiveAbilities(eAbilityCategoryType category) const;
    // What all running abilities of a kind make of the number that they raise or lower.
    float WithAbilities(eAbilityCategoryType category, float number) const;
    bool GetAbilityActive(eCharacterAbility ability) const;
    std::vector<Ptr<AbilityBase>> GetDynamicAbilities() const;  // that the place has taught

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

    std::vector<std::pair<eEnhancementType, float>> against_;  // kinds of opponents, and factors of damage to them
    std::optional<RobotStats> withoutBoost_;                   // while one is there for this round
};
