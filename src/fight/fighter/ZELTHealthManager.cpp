#include "fight/fighter/ZELTHealthManager.h"

#include <algorithm>
#include <cmath>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/PlayedMode.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/scene/Time.h"
#include "fight/audio/CommentaryMemory.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Blow.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightRules.h"
#include "fight/match/FightSetup.h"
#include "player/QuestCallbackManager.h"
#include "robots/CharacterDetails.h"

using Category = eAbilityCategoryType;
using Trigger = eAbilityTriggerType;

namespace {

constexpr float MostOfCharged = 0.4f;  // the most that a delayed guard breaker takes, as a share of the full health

// Health per second from all active abilities of two kinds, because the player sees an icon for each.
float RateOf(const Contender& owner, Category first, Category second) {
    float rate = 0;
    for (Category category : {first, second})
        for (const auto& ability : owner.getActiveAbilities(category)) rate += ability->ShareInASecond();
    return owner.damage * GameVariables::Instance().CardDamageVariables.DAMAGE_ABILITY_BLEED * rate;
}

// An ability that makes this attack critical, but only once. Null if there is none.
Ptr<AbilityBase> SureCritical(const Contender& attacker, CharacterState blow) {
    bool isSignature = blow == CharacterState::SpecialMove3;
    const std::pair<Category, bool> kinds[] = {
        {Category::CRITICAL_NEXT_ALL, true},
        {Category::CRITICAL_NEXT_CHARGE, States::IsHeavyAttack(blow)},
        {Category::CRITICAL_NEXT_SPECIAL, States::IsSpecial(blow) && !isSignature},
        {Category::CRITICAL_NEXT_SIGNATURE, isSignature}};
    for (auto [category, counts] : kinds)
        if (Ptr<AbilityBase> next = counts ? attacker.GetAbilityByCategory(category) : nullptr) return next;
    return nullptr;
}

}  // namespace

void ZELTHealthManager::InitHealth(AnimationController* a_self) {
    m_myControlScript = a_self;
    m_isPlayer = a_self->IsUserRobot();
    m_MyContender = a_self->ContenderRef();
    if (m_MyContender->health <= 0) Log::Error("Fight", "{} has no health and fights with one point", a_self->Tag());
    eRobotType side = m_isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
    m_FullHealth = std::max(1.0f, m_MyContender->health * Fight::Current().setup.EnhancementOfHealth(side));
    m_LowHealth = m_FullHealth * 0.05f;
    float share = m_MyContender->robot->HealthFactor();
    m_CurrentHealth = m_fFightStartHealth = m_FullHealth * (share > 0.99f ? 1 : share);
    m_DamageInFight = 0;
    const GameVariables& rules = GameVariables::Instance();
    m_criticalDamagePercent = rules.CardDamageVariables.DAMAGE_CRITICAL_HIT;
    m_charBlockPercent = std::lerp(rules.GameplayVariables.blockPreventMin, rules.GameplayVariables.blockPreventMax,
                                   std::clamp(m_MyContender->blockPrevent, 0.0f, 1.0f));
}

Ref<AnimationController> ZELTHealthManager::Opponent() const { return m_myControlScript->Opponent(); }
Contender& ZELTHealthManager::Attacker() const { return *Opponent()->ContenderRef(); }

void ZELTHealthManager::DamageMe(Blow blow) {
    Fight::Current().commentary.ResetIdelVoTriggerData();
    Weigh(blow);
    Fight::Current().rules.Change(blow);
    m_TotalDamage = blow.damage;
    Blows& blows = m_myControlScript->blows;
    blows.FlawLessVictory = false;
    blows.PerfectKO = blows.PerfectKO && blow.isGuarded;
    CheckBigDamage();
    ReportToQuests();
    CalculateHealth();
    CheckLowHealth();
    m_DamageInFight += m_TotalDamage;
    blow.attacker.m_HealthManager->GainHealth(m_TotalDamage * Attacker().robot->StolenShare(blow.move));
    if (m_TotalDamage > 0) {
        ReportDamage(blow.showsItsDamage);
        PanelGamePlayerEvents::OnLadderDamageEvent(m_TotalDamage / m_FullHealth, m_CurrentHealth <= 0.01f);
    }
    if (IsInvulnerable()) {
        m_HealthAdditionRatePractice = m_TotalDamage / 50;
        m_TotalDamage = 0;
    }
    CheckNoTagCommentary();
}

void ZELTHealthManager::Weigh(Blow& blow) {
    critDamageDone = 0;
    if (blow.isGuarded) ProcessBlockingDamage(blow);
    else if (blow.mayBeCritical) ProcessCriticalDamage(blow);
    if ((blow.isGuarded || !blow.mayBeCritical) && Attacker().m_enhanceCriticalDamageFocus)
        blow.damage *= GameVariables::Instance().AbilityVariables.ABILITY_NON_FOCUS_DAMAGE;
    ProcessDamageTypeAbilities(blow);
    blow.damage *= m_ftueMultiplier;
    if (blow.attacker.blows.charge > 0) blow.damage = std::min(blow.damage, MostOfCharged * m_FullHealth);
}

void ZELTHealthManager::ProcessBlockingDamage(Blow& blow) {
    float absorbed =
        Attacker().WithAbilities(Category::REDUCE_BLOCK, m_charBlockPercent * m_MyContender->m_enhanceBlock);
    blockDamagePrevented = blow.damage * absorbed;
    blow.damage -= blockDamagePrevented;
    blow.damage *= Attacker().m_enhanceCriticalDamageMiss;
}

void ZELTHealthManager::EndSureCritical(const Contender& attacker, CharacterState blow) {
    if (Ptr<AbilityBase> next = SureCritical(attacker, blow)) next->StopAbility(true);
}

void ZELTHealthManager::ProcessCriticalDamage(Blow& blow) {
    float roll = Random::Game.Value();
    const Contender& attacker = Attacker();
    auto changed = [&](Category raises, Category lowers, float value) {
        value = attacker.WithAbilities(Category::CRITICAL_ALL, attacker.WithAbilities(raises, value));
        return m_MyContender->WithAbilities(Category::REDUCE_CRITICAL_ALL, m_MyContender->WithAbilities(lowers, value));
    };

    float chance = changed(Category::CRITICAL_RATE, Category::REDUCE_CRITICAL_RATE,
                           attacker.critPercent * attacker.m_enhanceCriticalRate);
    Ptr<AbilityBase> next = SureCritical(attacker, blow.move);
    if (next && !IsInLongMove()) next->StopAbility(true);  // otherwise the ability ends after the whole move
    if (roll >= chance && !next) {
        blow.damage *= attacker.m_enhanceCriticalDamageMiss;
        return;
    }
    // Undoes the loss of damage in a combo, because the hit wouldn't look critical otherwise.
    blow.damage /= m_myControlScript->blows.ComboDamageFactor();
    float factor = changed(Category::CRITICAL_DAMAGE, Category::REDUCE_CRITICAL_DAMAGE,
                           attacker.critDamage * attacker.m_enhanceCriticalDamage);
    critDamageDone = factor * blow.damage * m_criticalDamagePercent;
    blow.damage += critDamageDone;
    RaiseForBoth(Trigger::CRITICAL_HIT_SUCCESS);
    blow.damage *= attacker.m_enhanceCriticalDamage;
}

void ZELTHealthManager::ProcessDamageTypeAbilities(Blow& blow) {
    const Contender& attacker = Attacker();
    bool isSignature = blow.move == CharacterState::SpecialMove3;
    bool isSpecial = States::IsSpecial(blow.move) && !isSignature;
    auto raise = [&](Category category, bool counts) {
        if (counts) blow.damage = attacker.WithAbilities(category, blow.damage);
    };
    raise(Category::DAMAGE, true);
    raise(Category::DAMAGE_SPECIAL, isSpecial);
    bool isInRing = !blow.attacker.IsEnabled();  // in ring fights, DAMAGE_T2T is already part of the attack's damage
    raise(Category::DAMAGE_T2T, !isSpecial && !isSignature && !isInRing);
    raise(Category::DAMAGE_SIGNATURE, isSignature);
    blow.damage *= attacker.robot->SkillFactor(blow.move);
    blow.damage = m_MyContender->WithAbilities(Category::REDUCE_DAMAGE, blow.damage);
}

void ZELTHealthManager::RaiseForBoth(Trigger trigger) {
    Attacker().CheckForAbilityTriggers(Opponent()->playerNum, trigger, false, -1, false);
    m_MyContender->CheckForAbilityTriggers(m_myControlScript->playerNum, trigger, true, -1, false);
}

// Whether the opponent's special move or hold is still going on. Abilities that its hits trigger wait for its end.
bool ZELTHealthManager::IsInLongMove() const {
    return Opponent()->IsInSpecialMoveSuccess() || Fight::Current().rules.IsInHold(*Opponent());
}

void ZELTHealthManager::CheckBigDamage() {
    if (m_TotalDamage <= m_FullHealth * GameVariables::Instance().AbilityVariables.ABILITY_BIG_DAMAGE_THRESHOLD) return;
    if (IsInLongMove()) Opponent()->abilities.m_eSavedTriggerForBigDamage = true;
    else RaiseForBoth(Trigger::BIG_DAMAGE);
}

// Whether the robot is beaten. In ring fights, a robot without health fights on.
bool ZELTHealthManager::IsOut() const { return m_CurrentHealth <= 0 && m_myControlScript->IsEnabled(); }

bool ZELTHealthManager::IsWeak() const {
    return !IsOut() && FactorHealth() <= GameVariables::Instance().GameplayVariables.PIN_HEALTH_QTE;
}

// In a special move or a hold, abilities for low health wait for its end.
void ZELTHealthManager::CheckLowHealth() {
    if (!IsWeak()) return;
    if (IsInLongMove()) {
        Opponent()->abilities.m_eSavedTriggerForHealth = true;
        return;
    }
    m_MyContender->CheckForAbilityTriggers(m_myControlScript->playerNum, Trigger::LOW_HEALTH, false, -1, false);
    Attacker().CheckForAbilityTriggers(Opponent()->playerNum, Trigger::LOW_HEALTH, true, -1, false);
}

void ZELTHealthManager::ReportToQuests() {
    if (m_isPlayer || m_CurrentHealth <= 0) return;
    QuestCallbackManager::Instance().m_OnDamageDone(m_TotalDamage, PlayedMode::Mode(), Attacker().robot->m_eNames,
                                                    Attacker().robot->m_characterRarity);
}

void ZELTHealthManager::CalculateHealth() {
    m_CurrentHealth -= m_TotalDamage;
    if (m_CurrentHealth < 1) m_CurrentHealth = 0;
    if (IsInvulnerable()) m_CurrentHealth = std::max(m_CurrentHealth, m_FullHealth / 6);
}

void ZELTHealthManager::GainHealth(float points) {
    if (points <= 0 || m_CurrentHealth <= 0) return;
    m_CurrentHealth = std::min(m_FullHealth, m_CurrentHealth + points);
    ReportHealth(0);
    PanelGameNotificationEvents::OnHealthTickEvent(PlayerNumber(), int(points));
}

void ZELTHealthManager::updateHealthOnSpecialMoveReactionEnd(float damage) {
    m_TotalDamage = damage;
    CalculateHealth();
    if (m_TotalDamage > 0) ReportDamage(true);
}

void ZELTHealthManager::ReportHealth(float damage) const {
    PanelGamePlayerEvents::OnHealthDamageEvent(m_isPlayer, int(damage), FactorHealth(), m_CurrentHealth);
}
void ZELTHealthManager::ReportDamage(bool showsNumber) {
    ReportHealth(m_TotalDamage);
    if (showsNumber)
        PanelGameNotificationEvents::OnUpdateDamageEvent(PlayerNumber(), -int(m_TotalDamage), critDamageDone > 0,
                                                         false);
}
void ZELTHealthManager::UpdateHealthInstantly() { ReportHealth(0); }

// Shows whole points of health that was gained or lost over time. The rest is added to the next number.
void ZELTHealthManager::ReportTick(float& time, float interval, float rate) const {
    time += Time::Delta();
    const int points = int(rate * time);
    if (time < interval || points == 0) return;
    time -= float(points) / rate;
    PanelGameNotificationEvents::OnHealthTickEvent(PlayerNumber(), points);
}

void ZELTHealthManager::Update() {
    if (!Fight::Current().IsInRing() || !m_myControlScript || !Opponent()) return;
    ProcessHealthRegen();
    ProcessHealthBleed();
    if (IsInvulnerable()) ResetHealthFrameByFrame();
    CheckHealthCommentary();
}

void ZELTHealthManager::ProcessHealthRegen() {
    const Contender& owner = *m_MyContender;
    m_healthRegen = RateOf(owner, Category::HEALTH_REGEN, Category::HEALTH_STEAL);
    if (m_healthRegen == 0) m_healthRegen = owner.healthRegen;
    if (m_healthRegen <= 0 || IsOut()) return;
    m_CurrentHealth = std::min(m_FullHealth, m_CurrentHealth + m_healthRegen * Time::Delta());
    ReportHealth(m_TotalDamage);
    ReportTick(m_healthRegenTime, TIME_REGEN_TICK, m_healthRegen);
}

void ZELTHealthManager::ProcessHealthBleed() {
    const Contender& attacker = Attacker();
    m_healthBleed = -RateOf(attacker, Category::HEALTH_BLEED, Category::HEALTH_STEAL);
    if (m_healthBleed >= 0 || m_CurrentHealth <= 0) return;
    if (attacker.m_enhanceDamageFocus)
        m_healthBleed *= GameVariables::Instance().AbilityVariables.ABILITY_NON_FOCUS_DAMAGE;
    m_CurrentHealth = std::min(m_FullHealth, m_CurrentHealth + m_healthBleed * Time::Delta());
    bool isOut = m_CurrentHealth < 1;
    if (isOut) m_CurrentHealth = 0;
    ReportHealth(m_TotalDamage);
    ReportTick(m_healthBleedTime, TIME_BLEED_TICK, m_healthBleed);
    if (isOut) m_myControlScript->ending.CheckIfHealthIsZeroInSetState_HealthBleed();
}

bool ZELTHealthManager::IsInvulnerable() const {
    const Fight& fight = Fight::Current();
    return m_isPlayer ? fight.m_playerGod : fight.m_opponentGod;
}
void ZELTHealthManager::ResetHealthFrameByFrame() {
    if (m_CurrentHealth <= 10) m_CurrentHealth += m_FullHealth / 3;
    if (m_CurrentHealth >= m_FullHealth) {
        m_CurrentHealth = m_FullHealth;
        return;
    }
    m_CurrentHealth = std::min(m_FullHealth, m_CurrentHealth + m_HealthAdditionRatePractice);
    ReportHealth(m_HealthAdditionRatePractice);
}
