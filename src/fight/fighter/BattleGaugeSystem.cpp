#include "fight/fighter/BattleGaugeSystem.h"

#include <algorithm>

#include "config/GameVariables.h"
#include "core/AbilityTypes.h"
#include "core/CharacterTypes.h"
#include "engine/scene/Time.h"
#include "fight/FightTypes.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AnimationController.h"
#include "fight/fighter/Contender.h"
#include "fight/match/Fight.h"
#include "fight/match/FightSetup.h"
#include "fight/match/MatchKinds.h"
#include "robots/CharacterDetails.h"
#include "ui/events/TutorialEvents.h"

using Category = eAbilityCategoryType;
using Panel = PanelGamePlayerEvents;
using Controls = PanelGameControlsEvents;

namespace {

float RateOf(const AbilityBase& ability) { return ability.ShareInASecond() * BattleGaugeSystem::MAX_BGP; }

float TauntMultiplier() {
    eMatchType match = Fight::Current().setup.matchType;
    const GAMEPLAY_VARIABLES& rules = GameVariables::Instance().GameplayVariables;
    if (match == eMatchType::MELEE) return rules.energyMeleeTauntMultiplier;
    return match == eMatchType::SPECIAL_8 ? rules.energyCageTauntMultiplier : 1;
}

}  // namespace

void BattleGaugeSystem::InitBattleGuageConstants(bool a_isplayer, const Contender& MyInfo) {
    isplayer = a_isplayer;
    m_fBattleGaugePointsMultiplier = MyInfo.energyGain + 1;
    MAX_SPLVL_UNLOCKED = MyInfo.robot->m_eSpecialUnlockLevel;
    Panel::OnBattleMeterInitEvent(isplayer, MAX_SPLVL_UNLOCKED < eSP_LEVEL::LEVEL_2,
                                  MAX_SPLVL_UNLOCKED < eSP_LEVEL::LEVEL_3, m_fBattleGaugePoints);
    Panel::OnTagBattelGuageMeter(isplayer, BattleMeterBarValue(), MAX_SPLVL_UNLOCKED);
}

void BattleGaugeSystem::IncreamentBattleGaugeOnAttack(float val) {
    IncreamentBattleGauge(m_fBattleGaugePointsMultiplier * val);
}
void BattleGaugeSystem::IncreamentBattleGaugeOnOpponentBlockingAttack(float val) {
    IncreamentBattleGauge(m_fBattleGaugePointPercentageOnOpponentBlockingAttack * val * m_fBattleGaugePointsMultiplier);
}

void BattleGaugeSystem::IncreamentBattleGauge(float val) {
    val *= Get<AnimationController>()->m_ContenderRef->m_enhanceEnergy;
    if (!AddTutorialGain(val)) m_fBattleGaugePoints += val;
    if (m_fBattleGaugePoints > GetMaxBGPBasedOnSPLevelUnlocked()) {
        m_fBattleGaugePoints = GetMaxBGPBasedOnSPLevelUnlocked();
        ReportFull();
    }
    UpdateBattleMeterBar();
}

constexpr float GuidedGain = 1.1f;  // factor on the energy earned in some steps of the first tutorial
// In some steps of the first tutorial, the gauge fills at another pace. Returns false in all other cases.
bool BattleGaugeSystem::AddTutorialGain(float val) {
    if (TutorialEvents::Tutorial() != eTutorial::GAMEPLAY_1) return false;
    float first = SP_BattleguagePoints[0];
    switch (TutorialEvents::TutorialControlState()) {
        case eTutorialControlState::FILL_SP3:
            m_fBattleGaugePoints += GuidedGain * val;
            return true;
        case eTutorialControlState::FILL_SP1:
            m_fBattleGaugePoints = std::min(first, m_fBattleGaugePoints + GuidedGain * val);
            return true;
        case eTutorialControlState::FINISH:
            m_fBattleGaugePoints += 0.5f * val;
            if (m_fBattleGaugePoints >= first) m_fBattleGaugePoints = first - 20;
            return true;
        default:
            return false;
    }
}

void BattleGaugeSystem::ReportFull() const {
    AnimationController* own = Get<AnimationController>();
    AnimationController* other = own ? own->Opponent().Get() : nullptr;
    for (auto [fighter, isOther] : {std::pair(own, false), std::pair(other, true)}) {
        if (!fighter) continue;
        for (auto trigger : {eAbilityTriggerType::FULL_ENERGY, eAbilityTriggerType::ALL})
            fighter->m_ContenderRef->CheckForAbilityTriggers(fighter->playerNum, trigger, isOther, -1, false);
    }
}

void BattleGaugeSystem::DecreamentBGP(float val) {
    ConsumeBattleGaugeOnAbility(val);
    DisableSPButtonAndHUDAnimations();
}
void BattleGaugeSystem::ConsumeBattleGaugeOnAbility(float val) {
    m_fBattleGaugePoints = std::max(m_fBattleGaugePoints - val, 0.0f);
    UpdateBattleMeterBar();
}
void BattleGaugeSystem::SetBattleGaugePoints(float value) {
    m_fBattleGaugePoints = value;
    UpdateBattleMeterBar();
}

int BattleGaugeSystem::ReachedLevel() const {
    int level = 2;
    while (level >= 0 && m_fBattleGaugePoints < SP_BattleguagePoints[std::size_t(level)]) --level;
    return level;
}
bool BattleGaugeSystem::CheckSpecailMoveAvailable() {
    int level = ReachedLevel();
    if (level >= 0) mCurrentSplevel = eSP_LEVEL(level);
    return level >= 0;
}
CharacterState BattleGaugeSystem::GetSpecialmove() const {
    if (mCurrentSplevel == eSP_LEVEL::LEVEL_3) return CharacterState::SpecialMove3;
    return mCurrentSplevel == eSP_LEVEL::LEVEL_2 ? CharacterState::SpecialMove2 : CharacterState::SpecialMove1;
}

void BattleGaugeSystem::ReportLevelAndShare() const {
    Panel::OnSpUpdateEvent(isplayer, ReachedLevel());
    Panel::OnUpdateBattleMeterEvent(isplayer, BattleMeterBarValue());
}
void BattleGaugeSystem::UpdateBattleMeterBar() {
    ReportLevelAndShare();
    Panel::OnTagBattelGuageMeter(isplayer, BattleMeterBarValue(), MAX_SPLVL_UNLOCKED);
    EnableSPButtonAndHUDAnimations();
}
void BattleGaugeSystem::RefreshBattleMeterBar() {
    Controls::OnControlEnableEvent(true);
    ReportLevelAndShare();
    EnableSPButtonAndHUDAnimations();
}
void BattleGaugeSystem::EnableSPButtonAndHUDAnimations() {
    bool isAvailable = CheckSpecailMoveAvailable();
    if (isplayer) Controls::OnSPEnableEvent(isAvailable, isAvailable ? int(mCurrentSplevel) : -1);
}
void BattleGaugeSystem::DisableSPButtonAndHUDAnimations() {
    if (isplayer && BattleMeterBarValue() < 1) Controls::OnSPEnableEvent(false, -1);
}

void BattleGaugeSystem::Update() {
    if (Fight::Current().stage > Fight::Stage::Opening) UpdateAbilities();
}

bool BattleGaugeSystem::UpdateAbilities() {
    AnimationController* fighter = Get<AnimationController>();
    const Contender& own = *fighter->m_ContenderRef;
    bool hasActed = false;
    auto gain = [&](const AbilityBase& ability, float multiplier) {
        m_EnergyGain = RateOf(ability);
        IncreamentBattleGauge(m_EnergyGain * Time::Delta() * multiplier);
        hasActed = true;
    };
    for (const auto& ability : own.getActiveAbilities(Category::ENERGY_GAIN)) gain(*ability, 1);
    if (own.m_TauntAbility && own.m_TauntAbility->IsActive()) gain(*own.m_TauntAbility, TauntMultiplier());
    hasActed |= Bleed(Category::ENERGY_BLEED);
    for (const auto& ability : own.getActiveAbilities(Category::ENERGY_STEAL)) gain(*ability, 1);
    hasActed |= Bleed(Category::ENERGY_STEAL);
    return hasActed;
}

bool BattleGaugeSystem::Bleed(Category category) {
    AnimationController* other = Get<AnimationController>()->Opponent().Get();
    if (!other) return false;
    auto abilities = other->m_ContenderRef->getActiveAbilities(category);
    for (const auto& ability : abilities) {
        m_EnergyBleed = RateOf(*ability);
        ConsumeBattleGaugeOnAbility(m_EnergyBleed * Time::Delta());
    }
    return !abilities.empty();
}
