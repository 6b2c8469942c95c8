#include "screens/squad/PanelPopUpAbility.h"

#include "config/Localization.h"
#include "core/AbilityTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "fight/fighter/AbilityBase.h"
#include "fight/fighter/AbilityTexts.h"
#include "fight/fighter/Contender.h"
#include "progression/EpisodeNode.h"
#include "progression/MapPosition.h"
#include "robots/CharacterDetails.h"
#include "screens/fight/PanelGamePlayerObject.h"

LAYOUT_CLASS(PanelPopUpAbility);
LAYOUT_CLASS(PanelPopupAbilityObject);

void PanelPopupAbilityObject::ShowIcon(const AbilityBase& ability, bool locked) {
    using Look = PanelGamePlayerAbilityObject;
    Color half = locked ? Color{0.5f, 0.5f, 0.5f, 1} : Color::White;
    spriteIcon->SetSprite(Look::GetAbilitySprite(ability.m_eAbilityType));
    spriteFill->SetColor(Look::GetAbilityFillColor(ability.m_eAbilityType) * half);
    spriteFrame->SetColor(Look::GetAbilityFrameColor(ability.m_eAbilityType) * half);
    for (UIWidget* widget : std::initializer_list<UIWidget*>{spriteBkg.Get(), spriteIcon.Get(), labelTitle.Get(),
                                                             labelTrigger.Get(), labelDescription.Get()})
        widget->SetColor(widget->GetColor() * half);
}

std::string PanelPopupAbilityObject::PowerText(const AbilityBase& ability) {
    using Power = eAbilityPowerTriggerType;
    Power power = ability.m_eAbilityPowerTriggerType;
    if (power != Power::TRIGGER && power != Power::oppTRIGGER)
        return Localize("k_ABILITY_POWER_TRIGGER_DESC", AbilityTexts::GetPowerAbilityTrigger(power));
    std::string trigger = AbilityTexts::GetGameplayAbilityTriggerName(ability.m_eAbilityPowerSpecificTriggerType,
                                                                      power == Power::oppTRIGGER, eMyButton{});
    return Localize("k_ABILITY_POWER_SPECIFIC_DESC",
                    AbilityTexts::GetGameplayAbilityChance(ability.m_probabilityLerped),
                    AbilityTexts::GetGameplayAbilityColor(ability.m_eAbilityType, ToUpper(trigger)));
}

void PanelPopupAbilityObject::EnableAbility(bool useSynergy, const Contender& robot, const AbilityBase& ability,
                                            const EnhancementData* enhancement, bool locked) {
    std::string effect = AbilityTexts::GetAbilityEffect(useSynergy, robot, ability, enhancement);
    SetActive(labelPowerCurrent, ability.isPowerAbility);
    if (ability.isPowerAbility) {
        labelTitle->SetText(ToUpper(AbilityTexts::GetPowerAbilityName(robot.robot->m_eNames)));
        labelTrigger->SetText(AbilityTexts::GetGameplayPowerAbilityTriggerDesc(*robot.robot, ability));
        labelDescription->SetText(effect.empty() ? PowerText(ability) : effect + ". " + PowerText(ability));
        labelPowerCurrent->SetText("x" + std::to_string(ability.powerCount));
        return ShowIcon(ability, locked);
    }
    labelTitle->SetText(ToUpper(AbilityTexts::GetGameplayAbilityName(ability.m_eAbility)));
    labelTrigger->SetText(AbilityTexts::GetGameplayAbilityTriggerDesc(useSynergy, robot, ability, enhancement));
    labelDescription->SetText(effect);
    ShowIcon(ability, locked);
}

void PanelPopupAbilityObject::EnableSignatureMoveAbility(bool useSynergy, const Contender& robot,
                                                         const AbilityBase& ability, const EnhancementData* enhancement,
                                                         const SignatureMoveAbility& move) {
    SetActive(labelPowerCurrent, false);
    labelTitle->SetText(ToUpper(AbilityTexts::GetGameplayAbilityName(ability.m_eAbility)));
    labelTrigger->SetText(AbilityTexts::GetSignatureMoveAbilityTriggerDesc(useSynergy, robot, ability, move.abilityMove,
                                                                           move.triggerAtStart, enhancement));
    std::string text =
        AbilityTexts::GetGameplayAbilityDesc(useSynergy, robot, ability, move.triggerAtStart, enhancement);
    if (text.empty()) text = AbilityTexts::GetGameplayAbilityDesc(useSynergy, robot, ability, false, enhancement);
    labelDescription->SetText(text);
    ShowIcon(ability, false);
}

// The robot with all its abilities. The passive one only works with an overdrive, but can be read before that.
static Ptr<Contender> WithAll(const CharacterDetails& details, const RobotStats& stats) {
    auto robot = details.Copy();
    robot->m_OverDriveLevel = std::max(robot->m_OverDriveLevel, 1);
    auto all = Make<Contender>(robot, stats);
    robot->m_OverDriveLevel = details.m_OverDriveLevel;
    return all;
}

void PanelPopUpAbility::ShowPopup(const Ptr<CharacterDetails>& details) {
    LoadAbilities(false, *WithAll(*details, StatsOf(*details)), nullptr);
}

void PanelPopUpAbility::ShowPopup(const Contender& robot) {
    auto all = WithAll(*robot.robot, robot);
    for (auto* slot : {&robot.robot->m_SignatureAbility, &robot.robot->m_PassiveAbility}) {
        auto own = all->GetAbilityByKey(slot->abilityName), now = robot.GetAbilityByKey(slot->abilityName);
        if (own && now) own->powerCount = now->powerCount;
    }
    LoadAbilities(false, *all, nullptr);
}

void PanelPopUpAbility::ShowPopup(const Ptr<CharacterDetails>& details, const RobotStats& stats, bool useEnhancements) {
    const EpisodeNode* node = useEnhancements ? MapPosition::Current().m_episodeNode : nullptr;
    const EnhancementData* enhancement = !node                                   ? nullptr
                                         : node->GetUserChosenEnhancementValid() ? &node->m_UserChosenEnhancement
                                                                                 : &node->m_enhancement;
    LoadAbilities(true, *WithAll(*details, stats), enhancement);
}

PanelPopupAbilityObject* PanelPopUpAbility::AddRow(const Ptr<AbilityBase>& ability, UIGrid& grid) {
    if (!ability || ability->m_eAbility == eCharacterAbility::NONE) return nullptr;
    return &Layout::Make<PanelPopupAbilityObject>(grid);
}

void PanelPopUpAbility::LoadAbilities(bool useSynergy, const Contender& robot, const EnhancementData* enhancement) {
    const CharacterDetails& details = *robot.robot;
    auto add = [&](const Ptr<AbilityBase>& ability, UIGrid& grid, bool locked = false) {
        if (auto* row = AddRow(ability, grid)) row->EnableAbility(useSynergy, robot, *ability, enhancement, locked);
    };
    for (auto& ability : robot.GetDynamicAbilities()) add(ability, *gridDynamicAbilities);
    add(robot.GetAbilityByKey(details.m_SignatureAbility.abilityName), *gridSignatureAbilities);
    bool awake = details.m_OverDriveLevel > 0;
    auto passive = robot.GetAbilityByKey(details.m_PassiveAbility.abilityName);
    if (awake) add(passive, *gridPassiveAbilities);
    else if (details.m_characterRarity > eRarity::STAR_1) add(passive, *gridLockedAbilities, true);
    for (auto* slot : {&details.m_SigMoveAbility1, &details.m_SigMoveAbility2, &details.m_SigMoveAbility3}) {
        if (details.GetSPMaxLevel() < eSP_LEVEL::LEVEL_3) break;  // the robot has no signature move
        auto ability = robot.GetSigMoveAbilityByKey(slot->abilityName);
        if (auto* row = AddRow(ability, *gridMoveAbilities))
            row->EnableSignatureMoveAbility(useSynergy, robot, *ability, enhancement, *slot);
    }
    for (auto* slot : {&details.m_SharedAbility1, &details.m_SharedAbility2, &details.m_SharedAbility3,
                       &details.m_SharedAbility4, &details.m_SharedAbility5})
        add(robot.GetAbilityByKey(slot->abilityName), *gridAbilities);

    int rows = 0;
    for (auto& [label, grid] :
         {std::pair(labelDynamic, gridDynamicAbilities), std::pair(labelSignature, gridSignatureAbilities),
          std::pair(labelPassive, gridPassiveAbilities), std::pair(labelMove, gridMoveAbilities),
          std::pair(labelAbilities, gridAbilities), std::pair(labelLocked, gridLockedAbilities)}) {
        int count = grid->Object().ChildCount();
        SetActive(label, count > 0);
        SetActive(grid, count > 0);
        grid->Reposition();
        rows += count;
    }
    SetActive(labelLockedInfo, gridLockedAbilities->Object().ChildCount() > 0);
    objEmpty->SetActive(rows == 0);
    tableContent->Reposition();
    scrollAbilities->ResetPosition();
}
