#pragma once
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class AnimationController;
class Contender;
enum class CharacterState : int;
enum class eAbilityTriggerType : int;

// The health of one robot: turns blows into damage by the attacker's and the owner's stats and abilities, and runs what
// heals and bleeds by the second.
class ZELTHealthManager : public Component {
public:
    static constexpr float TIME_REGEN_TICK = 0.75f, TIME_BLEED_TICK = 0.75f;

    void InitHealth(AnimationController* a_self);  // from the robot's stats; again for each round

    static void EndSureCritical(const Contender& attacker, CharacterState blow);  // after a move of several hits
    // One hit, given as a factor of the attacker's damage, unless it is forced: then it is in points.
    bool DamageMe(float& a_damage, bool isBlocking, bool isCriticalValid, bool isForced);
    void updateHealthOnSpecialMoveReactionEnd(float damage);
    void CalculateHealth();  // takes m_TotalDamage off
    void GainHealth(float points);
    void UpdateHealthInstantly();  // the display jumps to the health as it is
    void ResetHealthToZero() { m_CurrentHealth = 0; }

    bool WillDie() const { return m_CurrentHealth < 0.5f; }
    bool IsWeak() const;  // still up, but abilities may start for it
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
    float m_TotalDamage = 0;  // of the last hit
    float critDamageDone = 0, blockDamagePrevented = 0;
    bool m_isPlayer = true;
    float m_healthRegen = 0, m_healthBleed = 0;  // points a second
    float m_ftueMultiplier = 1;
    float m_DamageInFight = 0;
    float m_criticalDamagePercent = 0.5f, m_charBlockPercent = 0;
    float m_HealthAdditionRatePractice = 10;  // a frame, while the side can't lose

private:
    Ref<AnimationController> Opponent() const;
    Contender& Attacker() const;  // whose abilities the damage is by

    void ProcessBlockingDamage();
    void ProcessCriticalDamage();
    void ProcessDamageTypeAbilities();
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
    bool IsInSpecialMove() const;  // one of his own, or one that hits him
    bool IsInvulnerable() const;
    bool IsOut() const;
    bool IsInLongMove() const;

    float m_healthRegenTime = 0, m_healthBleedTime = 0;
};
