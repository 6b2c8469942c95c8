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

// An ability of a robot in a fight. Robots fight with copies of the templates in the catalogue.
class AbilityBase : public std::enable_shared_from_this<AbilityBase> {
public:
    AbilityBase() = default;
    AbilityBase(const AbilityBase& a_Ability);
    AbilityBase& operator=(const AbilityBase&) = delete;
    virtual ~AbilityBase() = default;

    float Duration() const { return m_durationLerped * enhanceDuration * synergyDuration; }              // seconds
    float Probability() const { return m_probabilityLerped * enhanceProbability * synergyProbability; }  // percent
    float Param1() const;
    float Factor() const;          // factor by which the ability changes the damage, the chance or whatever it acts on
    float ShareInASecond() const;  // strength per second, if the ability gives or takes something over time
    float TimerFactor() const { return m_Timer / Duration(); }  // the share of the ability's time that is left
    float Timer() const { return m_Timer; }
    bool IsActive() const { return m_IsActive; }
    bool IsHolding() const { return m_IsHolding; }
    bool IsEnhanced() const;
    int PowerCount() const { return isPowerAbility ? powerCount : 1; }
    void SetPowerCount(int count);
    eAbilityPowerTriggerType PowerTriggerType() const { return m_eAbilityPowerTriggerType; }
    eAbilityTriggerType PowerSpecificTriggerType() const { return m_eAbilityPowerSpecificTriggerType; }

    static bool GetIsBuff(eAbilityCategoryType category);
    static bool GetIsDeBuff(eAbilityCategoryType category);
    // Whether an ability of this kind waits for the end of the player's special move when its time is up.
    static bool GetHoldDuringSpecial(eAbilityCategoryType category);
    // Whether abilities of this kind give or take something over time.
    static bool IsRate(eAbilityCategoryType category);
    static int GetAbilityPlayer(eAbilityCategoryType category, int playerNum);  // the side on which the ability acts
    bool GetIsBuff() const { return GetIsBuff(m_eAbilityType); }
    bool GetIsDeBuff() const { return GetIsDeBuff(m_eAbilityType); }
    bool GetIsPowerAbility() const { return isPowerAbility; }

    // Set-up, in this order: one of the SetVariables functions, Init, ModifyAbilityParams, and SetProbabilities or
    // SetDynamicProbability.
    void SetVariables(const SharedAbility& slot);
    void SetVariablesPowerAbility(const SharedAbility& slot, float pParam, float pDuration, int pCountMax);
    void SetVariablesPassiveAbility();
    void SetVariablesCharTypeTrigger() { isCharTypeTrigger = true; }
    void SetVariablesSigMove(const SignatureMoveAbility& slot);
    virtual void Init(Contender* a_owner);
    virtual void ModifyAbilityParams();
    void SetProbabilities(eRarity rarity);
    void SetDuration(float time) { m_durationLerped = time; }
    void SetResting(bool is) { isResting = is; }  // true stops the ability's timer, false lets it run on
    void SetDynamicProbability() { m_probabilityLerped = 100, dynamicProbabilitySet = true; }

    // Factors from the map node and boosts (enhance), and from the robot's stats in its team (synergy).
    virtual void SetEnhanceDuration(float factor);
    virtual void SetEnhanceProbability(float factor);
    virtual void SetEnhanceParam(float factor) { enhanceParam1 = factor; }
    virtual void ResetEnhanceVariables() { enhanceDuration = enhanceProbability = enhanceParam1 = 1; }
    virtual void AdjustSynergyDuration(float factor);
    virtual void AdjustSynergyProbability(float factor);
    virtual void AdjustSynergyParam(float factor);
    virtual void AdjustSynergyAll(float factor);
    virtual void ResetSynergyVariables() { synergyDuration = synergyProbability = synergyParam1 = 1; }

    void updatePowerTrigger();
    void updatePowerDifficultyIndex(int index);
    void updatePowerFights(int index);
    void updatePowerEnergy(float energy, float maxEnergy);
    void updatePowerHealth(float fraction);
    void updatePowerCombo(float combo);
    void updatePowerAbilityCount(float count);

    // Called when the ability's trigger has happened. Chance decides whether the ability starts. `playerNum`: 1 the
    // player's side, 2 the opponent's.
    virtual void CheckForAbilityTrigger(int playerNum);
    virtual void Update();
    virtual void StartAbility();
    virtual void displayResistAbility() {}  // called when this ability has blocked an ability of the opponent
    virtual void StartAbilityForced(int playerNum);
    virtual void ReStartAbility();
    virtual void StopAbility(bool forceEnd);  // `forceEnd`: the fight's screen is told that the ability has ended

    // A random ability turns into another one while it is active.
    void SetRandomVariables();
    void ResetRandomVariables();

    eCharacterAbility m_eAbility{};
    eAbilityCategoryType m_eAbilityType{};
    // Seconds: the higher the robot's rank, the nearer to `m_durationMax`. Below 0: until the ability is stopped.
    float m_duration = 0, m_durationMax = 0;
    float m_AbilityParam1 = 0, m_AbilityParam1Max = 0;  // the ability's strength, usually a fraction
    float m_AbilityParamPassive = 0;
    // Whether the ability, if it is passive or needs a certain opponent, lasts the whole fight.
    bool m_AbilityPassivePersistent = false;
    AbilitySoundType m_eAbilitySoundType{};
    float m_probability = 0, m_probabilityMax = 0;
    eAbilityTriggerType m_eTriggerType{};
    bool m_triggerOnOppSuccess = false;  // starts when the opponent does what the trigger says, not the robot itself
    // How often the map node and the map have given this ability to the robot.
    int m_nodeDynamicCount = 0, m_episodeDynamicCount = 0;
    FIELDS_SOME(m_eAbility, m_eAbilityType, m_duration, m_durationMax, m_AbilityParam1, m_AbilityParam1Max,
                m_AbilityParamPassive, m_AbilityPassivePersistent, m_eAbilitySoundType, m_probability, m_probabilityMax,
                m_eTriggerType, m_triggerOnOppSuccess, m_nodeDynamicCount, m_episodeDynamicCount)

    eAbilityPowerTriggerType m_eAbilityPowerTriggerType{};
    eAbilityTriggerType m_eAbilityPowerSpecificTriggerType{};
    // `m_duration` and `m_durationMax`, adjusted to the robot's stats and rarity.
    float m_durationCalc = 0, m_durationMaxCalc = 0;
    float m_AbilityParam1Calc = 0, m_AbilityParam1MaxCalc = 0;
    float m_probabilityCalc = 0, m_probabilityMaxCalc = 0;
    float m_durationLerped = 0, m_probabilityLerped = 0, m_AbilityParam1Lerped = 0;
    float enhanceDuration = 1, enhanceProbability = 1, enhanceParam1 = 1;
    float synergyDuration = 1, synergyProbability = 1, synergyParam1 = 1;
    bool m_IsActive = false;
    bool m_IsHolding = false;  // the ability's time is up, but it waits for the end of the player's special move
    float m_Timer = -1;        // seconds left
    bool isResting = false;
    int m_PlayerNum = 0;
    // Percent that failed draws have added to the chance. The multiplier is always 0, so they add nothing.
    float pityValue = 0, pityValueMultiplier = 0;
    float notificationTimer = 4;  // seconds for which the ability's message is shown at most
    Contender* m_owner = nullptr;
    CharacterDetails* a_charRef = nullptr;
    bool isPassive = false, isPersistent = false, isCharTypeTrigger = false, isPowerAbility = false;
    eCharacterAbility randomType{};  // what a random ability was before it turned into another one
    eAbilityCategoryType randomCategory{};
    int powerCount = 1, powerCountMax = 0;  // `powerCount` multiplies the ability's strength
    float powerParam = 0, powerDuration = 0;
    bool dynamicProbabilitySet = false;

private:
    // The chance is 100 percent, and no factor changes it.
    bool IsSure() const { return isPassive || isPowerAbility || dynamicProbabilitySet; }
    bool IsResisted() const;
    void StunOpponent() const;
    void ReportStart();
    void RaiseFollowUps();
    void CancelCountered();
    void TakeDrawn(const AbilityBase* drawn, bool takesSound);
    void AdjustDuration(const ABILITY_VARIABLES& rules);
    void AdjustParam(const ABILITY_VARIABLES& rules);
    // Sets `powerCount` between `least` and `powerCountMax`. `share`: how near it is to the maximum, or to `least` if
    // `isFalling`.
    void FollowPower(bool isMeant, bool isFalling, int least, float share);
};
