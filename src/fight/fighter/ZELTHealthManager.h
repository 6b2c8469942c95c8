#pragma once
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class Contender;
struct Blow;
enum class CharacterState : int;
enum class eAbilityTriggerType : int;

// Calculates the damage of hits from the stats and abilities of both robots.
class ZELTHealthManager : public Component {
public:
    static constexpr float TIME_REGEN_TICK = 0.75f, TIME_BLEED_TICK = 0.75f;

    void InitHealth(AnimationController* a_self);  // reads the robot's stats; called again for each round

    // Ends an ability that makes one move critical. Call it after the whole move, which may have several hits.
    static void EndSureCritical(const Contender& attacker, CharacterState blow);
    void DamageMe(Blow blow);
    void updateHealthOnSpecialMoveReactionEnd(float damage);
    void CalculateHealth();
    void GainHealth(float points);
    void UpdateHealthInstantly();
    void ResetHealthToZero() { m_CurrentHealth = 0; }

    bool WillDie() const { return m_CurrentHealth < 0.5f; }
    bool IsWeak() const;  // the robot has little health left, so that abilities for low health start
    float FactorHealth() const { return m_CurrentHealth / m_FullHealth; }
    float GetHealthPercentage() const { return m_CurrentHealth * 100 / m_FullHealth; }
    float CurrentHealth() const { return m_CurrentHealth; }
    void SetCurrentHealth(float health) { m_CurrentHealth = health; }
    float FullHealth() const { return m_FullHealth; }
    int PlayerNumber() const { return m_isPlayer ? 1 : 2; }

    void Update() override;

    Ref<AnimationController> m_myControlScript;
    Ptr<Contender> m_MyContender;
    float m_CurrentHealth = 0, m_FullHealth = 1;
    float m_fFightStartHealth = 0;
    float m_LowHealth = 0;
    float m_TotalDamage = 0;  // of the latest hit on this robot
    float critDamageDone = 0, blockDamagePrevented = 0;
    bool m_isPlayer = true;
    float m_healthRegen = 0, m_healthBleed = 0;  // in points per second; `m_healthBleed` is never above 0
    float m_ftueMultiplier = 1;
    float m_DamageInFight = 0;
    float m_criticalDamagePercent = 0.5f, m_charBlockPercent = 0;
    float m_HealthAdditionRatePractice = 10;  // points that a robot regains in each frame if it can't lose

private:
    Ref<AnimationController> Opponent() const;
    Contender& Attacker() const;  // the robot whose hits and abilities do the damage

    void Weigh(Blow& blow);
    void ProcessBlockingDamage(Blow& blow);
    void ProcessCriticalDamage(Blow& blow);
    void ProcessDamageTypeAbilities(Blow& blow);
    void ProcessHealthRegen();
    void ProcessHealthBleed();
    void ResetHealthFrameByFrame();
    void CheckBigDamage();
    void CheckLowHealth();
    void ReportDamage(bool showsNumber);
    void ReportHealth(float damage) const;
    void ReportTick(float& time, float interval, float rate) const;
    void RaiseForBoth(eAbilityTriggerType trigger);
    void ReportToQuests();
    void CheckHealthCommentary();
    void CheckCloseFight();
    void CheckRoundLoss();
    void CheckNoTagCommentary();
    bool IsInSpecialMove() const;
    bool IsInvulnerable() const;
    bool IsOut() const;
    bool IsInLongMove() const;

    float m_healthRegenTime = 0, m_healthBleedTime = 0;
};
