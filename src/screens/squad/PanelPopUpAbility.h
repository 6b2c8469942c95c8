#pragma once
#include "engine/base/Ptr.h"
#include "ui/PopUpBase.h"

class AbilityBase;
class CharacterDetails;
class Contender;
class EnhancementData;
struct RobotStats;
struct SignatureMoveAbility;

class PanelPopupAbilityObject : public engine::UIView {
public:
    void EnableAbility(bool useSynergy, const Contender& robot, const AbilityBase& ability,
                       const EnhancementData* enhancement, bool locked);
    void EnableSignatureMoveAbility(bool useSynergy, const Contender& robot, const AbilityBase& ability,
                                    const EnhancementData* enhancement, const SignatureMoveAbility& move);

private:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UISprite, spriteFill);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelTrigger);
    WIDGET(UILabel, labelDescription);
    WIDGET(UILabel, labelPowerCurrent);

    void ShowIcon(const AbilityBase& ability, bool locked);
    static std::string PowerText(const AbilityBase& ability);
};

class PanelPopUpAbility : public PopUpBase {
public:
    // Shows the abilities as they are outside of teams and fights.
    void ShowPopup(const Ptr<CharacterDetails>& details);
    void ShowPopup(const Contender& robot);  // shows the powers that the abilities have reached in this fight
    // `useEnhancements`: includes the enhancement of the current map node.
    void ShowPopup(const Ptr<CharacterDetails>& details, const RobotStats& stats, bool useEnhancements);

private:
    WIDGET(SceneObject, objEmpty);
    WIDGET(UIScrollView, scrollAbilities);
    WIDGET(UITable, tableContent);
    WIDGET(UILabel, labelDynamic);
    WIDGET(UIGrid, gridDynamicAbilities);
    WIDGET(UILabel, labelSignature);
    WIDGET(UIGrid, gridSignatureAbilities);
    WIDGET(UILabel, labelPassive);
    WIDGET(UIGrid, gridPassiveAbilities);
    WIDGET(UILabel, labelMove);
    WIDGET(UIGrid, gridMoveAbilities);
    WIDGET(UILabel, labelAbilities);
    WIDGET(UIGrid, gridAbilities);
    WIDGET(UILabel, labelLocked);
    WIDGET(UILabel, labelLockedInfo);
    WIDGET(UIGrid, gridLockedAbilities);

    void LoadAbilities(bool useSynergy, const Contender& robot, const EnhancementData* enhancement);
    PanelPopupAbilityObject* AddRow(const Ptr<AbilityBase>& ability, UIGrid& grid);
};
