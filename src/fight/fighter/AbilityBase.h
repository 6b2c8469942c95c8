#pragma once
#include "engine/base/Fields.h"

class CharacterDetails;
class Contender;
enum class AbilitySoundType : int;
enum class eAbilityCategoryType : int;
enum class eAbilityPowerTriggerType : int;
enum class eAbilityTriggerType : int;
enum class eCharacterAbility : int;
enum class eRarity : int;
struct ABILITY_VARIABLES;
struct SharedAbility;
struct SignatureMoveAbility;

// A timed effect that a robot brings into a fight. The catalogue holds one template an ability; robots fight with
// copies, which carry the numbers of their own robot and what runs.
class AbilityBase : public std::enable_shared_from_this<AbilityBase> {
public:
    AbilityBase() = default;
    AbilityBase(const AbilityBase& a_Ability);  // a fresh copy of a template: nothing of it runs
    AbilityBase& operator=(const AbilityBase&) = delete;
    virtual ~AbilityBase() = default;

    // --- as the robot's fight has it
    float Duration() const { return m_durationLerped * enhanceDuration * synergyDuration; }              // seconds
    float Probability() const { return m_probabilityLerped * enhanceProbability * synergyProbability; }  // percent
    float Param1() const;                                                                                // strength
    float Factor() const;                                       // on the number that it raises or lowers
    float ShareInASecond() const;                               // of what it gives or takes over its time
    float TimerFactor() const { return m_Timer / Duration(); }  // the share of its time that is left
    float Timer() const { return m_Timer; }
    bool IsActive() const { return m_IsActive; }
    bool IsHolding() const { return m_IsHolding; }
    bool IsEnhanced() const;
    int PowerCount() const { return isPowerAbility ? powerCount : 1; }
    void SetPowerCount(int count);
    eAbilityPowerTriggerType PowerTriggerType() const { return m_eAbilityPowerTriggerType; }
    eAbilityTriggerType PowerSpecificTriggerType() const { return m_eAbilityPowerSpecificTriggerType; }

    // --- kinds
    static bool GetIsBuff(eAbilityCategoryType category);
    static bool GetIsDeBuff(eAbilityCategoryType category);
    static bool GetHoldDuringSpecial(eAbilityCategoryType category);            // it outlasts a special move
    static bool IsRate(eAbilityCategoryType category);                          // so much a second
    static int GetAbilityPlayer(eAbilityCategoryType category, int playerNum);  // the side that it concerns
    bool GetIsBuff() const { return GetIsBuff(m_eAbilityType); }
    bool GetIsDeBuff() const { return GetIsDeBuff(m_eAbilityType); }
    bool GetIsPowerAbility() const { return isPowerAbility; }

    // --- set-up by its robot, in this order: one of the first, Init, ModifyAbilityParams, SetProbabilities
    void SetVariables(const SharedAbility& slot);
    void SetVariablesPowerAbility(const SharedAbility& slot, float pParam, float pDuration, int pCountMax);
    void SetVariablesPassiveAbility();
    void SetVariablesCharTypeTrigger() { isCharTypeTrigger = true; }
    void SetVariablesSigMove(const SignatureMoveAbility& slot);
    virtual void Init(Contender* a_owner);  // the robot owns this ability
    virtual void ModifyAbilityParams();     // the numbers for its rank, rarity and stats
    void SetProbabilities(eRarity rarity);
    void SetDuration(float time) { m_durationLerped = time; }
    void SetResting(bool is) { isResting = is; }  // its clock stands meanwhile
    void SetDynamicProbability() { m_probabilityLerped = 100, dynamicProbabilitySet = true; }

    // --- what a story node and the team add. The team's factors multiply up. No chance of a sure one is changed.
    virtual void SetEnhanceDuration(float factor);
    virtual void SetEnhanceProbability(float factor);
    virtual void SetEnhanceParam(float factor) { enhanceParam1 = factor; }
    virtual void ResetEnhanceVariables() { enhanceDuration = enhanceProbability = enhanceParam1 = 1; }
    virtual void AdjustSynergyDuration(float factor);
    virtual void AdjustSynergyProbability(float factor);
    virtual void AdjustSynergyParam(float factor);
    virtual void AdjustSynergyAll(float factor);
    virtual void ResetSynergyVariables() { synergyDuration = synergyProbability = synergyParam1 = 1; }

    // --- power: a count that follows the fight and multiplies the strength
    void updatePowerTrigger();
    void updatePowerDifficultyIndex(int index);
    void updatePowerFights(int index);
    void updatePowerEnergy(float energy, float maxEnergy);
    void updatePowerHealth(float fraction);
    void updatePowerCombo(float combo);
    void updatePowerAbilityCount(float count);

    // --- in the fight. playerNum: 1 the player's side, 2 the opponent's
    virtual void CheckForAbilityTrigger(int playerNum);  // its event has happened: it may start
    virtual void Update();                               // each fixed step
    virtual void StartAbility();
    virtual void displayResistAbility() {}  // it has kept an opponent's ability off
    virtual void StartAbilityForced(int playerNum);
    virtual void ReStartAbility();
    virtual void StopAbility(bool forceEnd);  // forced: the display hears of it

    // --- a random ability stands for a drawn one while it runs
    void SetRandomVariables();
    void ResetRandomVariables();

    // --- from the catalogue
    eCharacterAbility m_eAbility{};
    eAbilityCategoryType m_eAbilityType{};
    float m_duration = 0, m_durationMax = 0;            // at the lowest and the highest rank; below 0: until stopped
    float m_AbilityParam1 = 0, m_AbilityParam1Max = 0;  // its strength, mostly a share
    float m_AbilityParamPassive = 0;                    // its strength as a passive one
    bool m_AbilityPassivePersistent = false;            // passive: it lasts the whole fight
    AbilitySoundType m_eAbilitySoundType{};
    float m_probability = 0, m_probabilityMax = 0;
    eAbilityTriggerType m_eTriggerType{};
    bool m_triggerOnOppSuccess = false;                     // set off when it happens to the opponent
    int m_nodeDynamicCount = 0, m_episodeDynamicCount = 0;  // how many grants hold it
    FIELDS_SOME(m_eAbility, m_eAbilityType, m_duration, m_durationMax, m_AbilityParam1, m_AbilityParam1Max,
                m_AbilityParamPassive, m_AbilityPassivePersistent, m_eAbilitySoundType, m_probability, m_probabilityMax,
                m_eTriggerType, m_triggerOnOppSuccess, m_nodeDynamicCount, m_episodeDynamicCount)

    // --- of this copy
    eAbilityPowerTriggerType m_eAbilityPowerTriggerType{};
    eAbilityTriggerType m_eAbilityPowerSpecificTriggerType{};
    float m_durationCalc = 0, m_durationMaxCalc = 0;  // the ranges for its robot's stats and rarity
    float m_AbilityParam1Calc = 0, m_AbilityParam1MaxCalc = 0;
    float m_probabilityCalc = 0, m_probabilityMaxCalc = 0;
    float m_durationLerped = 0, m_probabilityLerped = 0, m_AbilityParam1Lerped = 0;  // and for its rank
    float enhanceDuration = 1, enhanceProbability = 1, enhanceParam1 = 1;
    float synergyDuration = 1, synergyProbability = 1, synergyParam1 = 1;
    bool m_IsActive = false;
    bool m_IsHolding = false;  // its time is up, but a special move still needs it
    float m_Timer = -1;        // seconds left
    bool isResting = false;
    int m_PlayerNum = 0;
    float pityValue = 0, pityValueMultiplier = 0;  // percent more after each roll that failed
    float notificationTimer = 4;                   // its notice shows no longer
    Contender* m_owner = nullptr;                  // the robot that has it in this fight
    CharacterDetails* a_charRef = nullptr;         // the same robot outside
    bool isPassive = false, isPersistent = false, isCharTypeTrigger = false, isPowerAbility = false;
    eCharacterAbility randomType{};  // the random ability's own name while it stands for another
    eAbilityCategoryType randomCategory{};
    int powerCount = 1, powerCountMax = 0;
    float powerParam = 0, powerDuration = 0;
    bool dynamicProbabilitySet = false;

private:
    bool IsSure() const { return isPassive || isPowerAbility || dynamicProbabilitySet; }  // it needs no luck
    bool IsResisted() const;
    void StunOpponent() const;
    void ReportStart();
    void RaiseFollowUps();
    void CancelCountered();
    void TakeDrawn(const AbilityBase* drawn, bool takesSound);
    void AdjustDuration(const ABILITY_VARIABLES& rules);
    void AdjustParam(const ABILITY_VARIABLES& rules);
    // Sets the count between `least` and the highest one, by a share of something.
    void FollowPower(bool isMeant, bool isFalling, int least, float share);
};
